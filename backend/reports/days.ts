import { addDays } from '../../domain/days.ts';
import { businessHours, businessToday, momentsOf } from '../books/days.ts';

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
  return { day, nextDay: addDays(day, 1), ...momentsOf(day, day, hours) };
}
