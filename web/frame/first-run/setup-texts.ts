import { defineTexts } from '../../core/i18n/texts.ts';

export const setupTexts = defineTexts({
  installationSetupAddressLabel: ['Address (optional)', 'العنوان (اختياري)'],
  installationSetupAddressPlaceholder: ['e.g. Main St, Damascus', 'مثال: الشارع الرئيسي، دمشق'],
  installationSetupAppNameLabel: ['Store / App Name', 'اسم المحل'],
  installationSetupAppNamePlaceholder: ['e.g. My Shop', 'مثال: دكان النور'],
  installationSetupConfirm: ['Confirm & Continue', 'تأكيد ومتابعة'],
  installationSetupCurrencyNotAdded: [
    'Your store is set up, but these currencies couldn’t be added: {currencies}. Add them in the settings, under Invoice.',
    'جُهّز محلك، لكن تعذّرت إضافة هذه العملات: {currencies}. أضفها من الإعدادات، في تبويب «الفاتورة».',
  ],
  installationSetupCurrencyRequiredHint: [
    'Choose your base currency above to continue.',
    'اختر العملة الأساسية أعلاه للمتابعة.',
  ],
  installationSetupRateRequired: [
    'Enter today’s exchange rate of each currency you take.',
    'أدخل سعر صرف اليوم لكل عملة تقبلها.',
  ],
  installationSetupPermanentWarning: [
    'This also sets the currency of your reports and accounting. It cannot be changed after you confirm — choose carefully.',
    'بهذه العملة تُحسب تقاريرك ومحاسبتك، ولا يمكن تغييرها بعد التأكيد، فاخترها بعناية.',
  ],
  installationSetupPhoneLabel: ['Phone Number (optional)', 'رقم الهاتف (اختياري)'],
  installationSetupPhonePlaceholder: ['e.g. 011 123 4567', 'مثال: \u2066011 123 4567\u2069'],
  installationSetupSaveFailed: ['Could not save. Please try again.', 'تعذّر الحفظ. حاول مجدداً.'],
  installationSetupSaving: ['Saving...', 'جارٍ الحفظ...'],
  installationSetupSubtitle: [
    'Before you start, confirm a couple of things about how your store works. This only happens once.',
    'قبل أن تبدأ، أخبرنا بأمرين عن عمل محلك. نسأل مرة واحدة فقط.',
  ],
  installationSetupTitle: ['Set Up Your Store', 'جهّز محلك'],
});
