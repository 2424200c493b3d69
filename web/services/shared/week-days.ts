import { type Texts } from '../../core/i18n/texts.ts';

/** Days of the week by number, from 1 for Monday, as workers' days off are kept. */
export const weekDayTexts = {
  apDay1: ['Monday', 'الاثنين'],
  apDay2: ['Tuesday', 'الثلاثاء'],
  apDay3: ['Wednesday', 'الأربعاء'],
  apDay4: ['Thursday', 'الخميس'],
  apDay5: ['Friday', 'الجمعة'],
  apDay6: ['Saturday', 'السبت'],
  apDay7: ['Sunday', 'الأحد'],
} as const satisfies Texts;

export type WeekDayKey = keyof typeof weekDayTexts;
