import { expect, it } from 'vitest';
import { HOURS, closeHoursFor } from './close-hours.ts';

it('a business day lasts 1 to 19 hours', () => {
  expect(closeHoursFor(9)).toEqual([...HOURS.slice(10), 0, 1, 2, 3, 4]);
  expect(closeHoursFor(null)).toBe(HOURS);
});
