import { Pipe, type PipeTransform } from '@angular/core';
import { dayText } from '../../../domain/day-text.ts';
import { type Language } from '../../../domain/language.ts';

export { dayText };

/** `{{ sale.date | day }}`, `{{ sale.date | day: 'dayTime' }}`, in an element with the class `num`. */
@Pipe({ name: 'day' })
export class DayPipe implements PipeTransform {
  /** Lines break between day and time, never within the time. */
  readonly transform = (...[moment, part]: Parameters<typeof dayText>): string =>
    dayText(moment, part).replace(/ (?=[AP]M$)/, '\u00a0');
}

const months: Record<Language, Intl.DateTimeFormat> = {
  ar: new Intl.DateTimeFormat('ar-SY-u-nu-latn', { month: 'long', year: 'numeric' }),
  en: new Intl.DateTimeFormat('en-GB', { month: 'long', year: 'numeric' }),
};

/** December 2026 */
export const monthName = (month: Date, language: Language): string => months[language].format(month);
