import { toDate } from '../../../domain/business-day.ts';
import { twoDigits } from '../../../domain/digits.ts';
import { type Language } from '../../../domain/language.ts';

/** 20261225_093000 */
export function timestamp(now = new Date()): string {
  const parts = [now.getMonth() + 1, now.getDate(), now.getHours(), now.getMinutes(), now.getSeconds()];
  const [month, day, ...time] = parts.map(twoDigits);
  return `${now.getFullYear()}${month}${day}_${time.join('')}`;
}

export const isMoment = (value: string | null | undefined): value is string =>
  !!value && !Number.isNaN(toDate(value).getTime());

const UNITS = { en: ['B', 'KB', 'MB', 'GB'], ar: ['بايت', 'ك.ب', 'م.ب', 'ج.ب'] };

/** 1536 reads "1.5 KB". */
export function sizeText(bytes: number, language: Language): string {
  let unit = 0;
  for (; bytes >= 1024 && unit < 3; unit++) bytes /= 1024;
  return `${unit ? bytes.toFixed(1) : bytes}\u00a0${UNITS[language][unit]}`;
}
