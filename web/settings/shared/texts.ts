import { defineTexts } from '../../core/i18n/texts.ts';

export const shiftTexts = defineTexts({
  actualCash: ['Closing Cash Balance', 'رصيد الصندوق الختامي'],
  closeShiftHint: [
    'Count the cash in your drawer at the end of the shift to record the closing balance.',
    'عُدّ النقد في الصندوق عند نهاية الوردية لتسجيل الرصيد الختامي.',
  ],
  difference: ['Difference', 'الفرق'],
  expectedCash: ['Expected Closing Balance', 'الرصيد الختامي المتوقع'],
  openShiftHint: [
    'Count the cash in your drawer and enter the opening balance.',
    'عُدّ النقد في الصندوق وأدخل الرصيد الافتتاحي.',
  ],
  shiftClosedSuccess: ['Shift closed successfully.', 'أُغلقت الوردية بنجاح.'],
  shiftCloseFailed: ['Failed to close shift.', 'تعذّر إغلاق الوردية.'],
  shiftOpenedSuccess: ['Shift Opened', 'فُتحت الوردية'],
  shiftOpenFailed: ['Failed to open shift.', 'تعذّر فتح الوردية.'],
  startingCash: ['Opening Cash Balance', 'رصيد الصندوق الافتتاحي'],
});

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
