import { defineTexts } from '../i18n/texts.ts';

export const currencyTexts = defineTexts({
  addCurrency: ['Add currency', 'إضافة عملة'],
  addCurrencyTitle: ['Add a currency', 'إضافة عملة'],
  baseCurrencyQuestion: ['Which currency do you keep your books in?', 'بأي عملة تمسك حسابات محلك؟'],
  booksCurrency: ['Base currency', 'العملة الأساسية'],
  currenciesNotLoaded: ['The currencies could not be loaded.', 'تعذّر تحميل العملات.'],
  currenciesNotSaved: ['Could not save. Please try again.', 'تعذّر الحفظ. حاول مجدداً.'],
  currenciesSaved: ['Currencies saved.', 'حُفظت العملات.'],
  exchangeRate: ['Exchange rate', 'سعر الصرف'],
  otherCurrenciesQuestion: ['Do you take other currencies, too?', 'هل تتعامل بعملات أخرى أيضاً؟'],
  recommended: ['Recommended', 'موصى بها'],
  removeCurrency: ['Remove {currency}', 'إزالة {currency}'],
  roundingCap: ['Rounding at checkout, at most', 'أقصى تقريب عند الدفع'],
  roundingCapHint: ['0 = no limit', '0 = بلا حد'],
});
