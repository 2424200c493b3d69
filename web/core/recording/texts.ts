import { defineTexts } from '../i18n/texts.ts';

export const recordingTexts = defineTexts({
  optionalNotes: ['Optional notes...', 'ملاحظات اختيارية...'],
});
