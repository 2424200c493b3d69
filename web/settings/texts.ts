import { defineTexts } from '../core/i18n/texts.ts';

export const appearanceTexts = defineTexts({
  appearanceAccent: ['Accent colour', 'اللون الثانوي'],
  appearanceBlur: ['Popup blur', 'تمويه خلفية النوافذ'],
  appearanceLowContrast: [
    'Low contrast — text may be hard to read on some screens.',
    'التباين منخفض — قد تصعب قراءة النص على بعض الشاشات.',
  ],
  appearanceMode: ['Mode', 'النمط'],
  appearanceModeClassic: ['Classic', 'كلاسيكي'],
  appearanceModeCustom: ['Custom', 'مخصص'],
  appearanceModeHint: [
    'Classic uses a plain, neutral look and locks the controls below.',
    'النمط الكلاسيكي مظهر بسيط محايد، ويقفل الخيارات أدناه.',
  ],
  appearanceOpacity: ['Card transparency', 'شفافية البطاقات'],
  appearancePreview: ['Preview', 'معاينة'],
  appearancePreviewButton: ['Button', 'زر'],
  appearancePrimary: ['Primary colour', 'اللون الأساسي'],
  appearanceRadius: ['Corner roundness', 'استدارة الزوايا'],
  appearanceReset: ['Reset to defaults.', 'أُعيد المظهر الافتراضي.'],
  appearanceResetButton: ['Reset to defaults', 'استعادة الافتراضي'],
  appearanceSave: ['Save', 'حفظ'],
  appearanceSaveFailed: ['Could not save appearance.', 'تعذّر حفظ المظهر.'],
  appearanceSaved: ['Appearance saved.', 'حُفظ المظهر.'],
  chooseColour: ['Other colour', 'لون آخر'],
});
