import { businessDate, isoDate } from '../../domain/business-day.ts';
import { twoDigits } from '../../domain/digits.ts';
import { businessHours } from '../books/days.ts';
import { clock } from '../core/clock.ts';

export const businessToday = (hours = businessHours()): string =>
  businessDate(clock(), hours.openHour, hours.businessDayStartHour);

export interface DayQuery {
  date?: string;
  businessDayStartHour?: number;
  openHour?: number;
}

/** The moments that count on a business day: with the hours given, else with those of the shop. */
export function windowOf({ date, businessDayStartHour, openHour }: DayQuery) {
  const hours =
    businessDayStartHour === undefined
      ? businessHours()
      : { businessDayStartHour, openHour: openHour ?? null };
  const day = date ?? businessToday(hours);
  const next = new Date(`${day}T12:00`);
  next.setDate(next.getDate() + 1);
  const nextDay = isoDate(next);
  const staysOpenUntil =
    hours.openHour !== null && hours.openHour > hours.businessDayStartHour ? hours.businessDayStartHour : 0;
  const time = `T${twoDigits(staysOpenUntil)}`;
  return { day, nextDay, start: `${day}${time}`, end: `${nextDay}${time}` };
}
