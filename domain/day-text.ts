import { type Moment, toDate } from './business-day.ts';
import { twoDigits } from './digits.ts';

const dayOf = (date: Date): string =>
  [twoDigits(date.getDate()), twoDigits(date.getMonth() + 1), date.getFullYear()].join('/');

const timeOf = (date: Date): string =>
  `${date.getHours() % 12 || 12}:${twoDigits(date.getMinutes())} ${date.getHours() < 12 ? 'AM' : 'PM'}`;

const parts = {
  day: dayOf,
  time: timeOf,
  dayTime: (date: Date) => `${dayOf(date)}, ${timeOf(date)}`,
  /** For narrow places where the year goes without saying. */
  short: (date: Date) => dayOf(date).slice(0, 5),
};

/** A date as screens and papers write it, day first in both languages: 28/12/2026. Empty when there is none. */
export function dayText(value: Moment | null | undefined, part: keyof typeof parts = 'day'): string {
  if (value === null || value === undefined || value === '') return '';
  const date = toDate(value);
  return Number.isNaN(date.getTime()) ? '' : parts[part](date);
}
