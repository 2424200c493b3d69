import { round6 } from './money.ts';

/** Portions such as a sixth of a kilo don't add up to the whole: so much may be missing of the last one, or left of it. */
export const MOST_MISSING = 0.0005;

/**
 * What a shelf gives of what is asked for, in portions: all of it where no more than the rounding difference of a portion
 * would stay or be missing.
 */
export function takenFrom(available: number, wanted: number, portion = wanted): number {
  const difference = Math.abs(round6(available - wanted));
  const isRounding = available > 0 && difference <= Math.min(MOST_MISSING, portion / 2);
  return isRounding ? available : wanted;
}

export const isEnough = (available: number, wanted: number, portion = wanted): boolean =>
  round6(takenFrom(available, wanted, portion) - available) <= 0;

/** How many portions a shelf gives. */
export const portionsIn = (available: number, portion: number): number =>
  Math.floor(round6(Math.max(available, 0) / portion + Math.min(MOST_MISSING / portion, 0.5)));

/** The same in SQL. */
export const portionsInSql = (available: string, portion: string): string =>
  `floor(round(max(${available}, 0) / (${portion}) + min(${MOST_MISSING} / (${portion}), 0.5), 6))`;
