import { defineTexts } from '../i18n/texts.ts';

export const currencyTexts = defineTexts({
  addCurrency: ['Add currency', 'إضافة عملة'],
  addCurrencyTitle: ['Add a currency', 'إضافة عملة'],
  baseCurrencyQuestion: ['In which currency do you keep your books?', 'بأي عملة تمسك حساباتك؟'],
  booksCurrency: ['Books', 'الدفاتر'],
  currenciesNotLoaded: ['The currencies could not be loaded.', 'تعذّر تحميل العملات.'],
  currenciesNotSaved: ['Could not save. Please try again.', 'تعذّر الحفظ. حاول مجدداً.'],
  currenciesSaved: ['Currencies saved.', 'حُفظت العملات.'],
  currency: ['Currency', 'العملة'],
  exchangeRate: ['Exchange rate', 'سعر الصرف'],
  otherCurrenciesQuestion: [
    'Which other currencies do you price or take money in?',
    'ما العملات الأخرى التي تسعّر أو تقبض بها؟',
  ],
  rateMustBePositive: ['Enter a rate greater than zero', 'أدخل سعراً أكبر من الصفر'],
  recommended: ['Recommended', 'مقترح'],
  removeCurrency: ['Remove {currency}', 'إزالة {currency}'],
  roundingCap: ['Rounding at checkout, at most', 'أقصى تقريب عند الدفع'],
  roundingCapHint: ['0 = no limit', '0 = بلا حد'],
});
