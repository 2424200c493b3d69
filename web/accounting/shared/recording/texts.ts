import { defineTexts } from '../../../core/i18n/texts.ts';

export const recordingTexts = defineTexts({
  optionalNotes: ['Optional notes...', 'ملاحظات اختيارية...'],
});
