import { defineTexts } from '../../core/i18n/texts.ts';

export const cashMovementTexts = defineTexts({
  backdatedMovementHint: [
    'This will be recorded on the date above, not today.',
    'سيُسجَّل هذا بالتاريخ أعلاه، لا بتاريخ اليوم.',
  ],
  backdatedMovementShiftHint: [
    'A movement dated before today is not counted on the open shift.',
    'الحركة بتاريخ سابق لليوم لا تُحتسب في الوردية المفتوحة.',
  ],
  rateMissing: ['Set the exchange rate of {currency} first.', 'حدّد سعر صرف {currency} أولاً.'],
  resetToOriginalDate: ['Reset to original date', 'العودة إلى التاريخ الأصلي'],
  savedInBaseCurrency: ['will be saved in base currency', 'ستُحفظ بالعملة الأساسية'],
});
