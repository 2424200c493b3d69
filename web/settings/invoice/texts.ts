import { defineTexts } from '../../core/i18n/texts.ts';
import { settingsTexts } from '../screen/texts.ts';

const { saveSettings } = settingsTexts;

export const invoiceTexts = defineTexts({
  saveSettings,
  printWithoutPreview: ['Print without preview', 'الطباعة دون معاينة'],
  printWithoutPreviewHint: [
    'Send straight to the printer instead of opening a preview first. Normally on for 58/80mm rolls, off for A4 and A5.',
    'يُرسل إلى الطابعة مباشرة دون فتح المعاينة. يُفعَّل عادةً لورق 58 و80 مم، ويُترك لورق A4 وA5.',
  ],
  receiptLogoBadType: ['Please choose a PNG, JPG or WebP image.', 'اختر صورة PNG أو JPG أو WebP.'],
  receiptLogoChoose: ['Choose image', 'اختيار صورة'],
  receiptLogoHelp: [
    'Shown at the top of printed receipts and PDF invoices. PNG, JPG or WebP, up to 300 KB.',
    'يظهر أعلى الإيصالات المطبوعة وفواتير PDF. صورة PNG أو JPG أو WebP حتى 300 كيلوبايت.',
  ],
  receiptLogoLabel: ['Receipt logo', 'شعار الإيصال'],
  receiptLogoRemove: ['Remove logo', 'إزالة الشعار'],
  receiptLogoTooLarge: [
    'That image is too large. Please choose one under 300 KB.',
    'الصورة كبيرة جداً. اختر صورة أصغر من 300 كيلوبايت.',
  ],
  receiptSettingsDesc: [
    'Paper width used when printing thermal receipts.',
    'عرض الورق المستخدم عند طباعة الإيصالات.',
  ],
  receiptSettingsLoadFailed: [
    'Could not load current receipt settings. Please refresh and try again.',
    'تعذّر تحميل إعدادات الإيصال الحالية. حدّث الصفحة وحاول مجدداً.',
  ],
  receiptSettingsSaved: ['Receipt settings saved.', 'حُفظت إعدادات الإيصال.'],
  receiptSettingsSaveFailed: [
    'Could not save receipt settings. Please try again.',
    'تعذّر حفظ إعدادات الإيصال. حاول مجدداً.',
  ],
  receiptSettingsSection: ['Receipt Printer Width', 'عرض طابعة الإيصالات'],
  roundingCapSypLabel: ['SYP cap', 'حد الليرة السورية'],
  roundingCapUnlimitedHint: ['0 = no limit', '0 = بلا حد'],
  roundingCapUsdLabel: ['USD cap', 'حد الدولار'],
  roundingSettingsDesc: [
    'How far the amount charged at checkout may differ from the calculated total.',
    'كم يجوز أن يختلف المبلغ المقبوض عند الدفع عن الإجمالي المحسوب.',
  ],
  roundingSettingsLoadFailed: ['Could not load rounding settings.', 'تعذّر تحميل إعدادات التقريب.'],
  roundingSettingsSaved: ['Rounding settings saved.', 'حُفظت إعدادات التقريب.'],
  roundingSettingsSaveFailed: ['Could not save rounding settings.', 'تعذّر حفظ إعدادات التقريب.'],
  roundingSettingsSection: ['Checkout Rounding', 'التقريب عند الدفع'],
  shopCurrenciesDesc: [
    'The currencies your shop sells and collects in, each with its own exchange rate and cash rounding. Debts stay in the shop currency.',
    'العملات التي يبيع بها محلك ويقبض، ولكل منها سعر صرفها وتقريبها. أما الديون فتبقى بعملة المحل.',
  ],
  shopCurrenciesSection: ['Currencies', 'العملات'],
});
