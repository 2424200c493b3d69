import { expect, test } from 'vitest';
import { type PeriodName, periodOf } from './period.ts';

const sunday = new Date(2026, 2, 1, 0, 10);
const newYear = new Date(2027, 0, 1, 23, 50);

test.each<[PeriodName, Date, string, string]>([
  ['yesterday', sunday, '2026-02-28', '2026-02-28'],
  ['thisWeek', sunday, '2026-02-23', '2026-03-01'],
  ['lastMonth', sunday, '2026-02-01', '2026-02-28'],
  ['last7Days', sunday, '2026-02-23', '2026-03-01'],
  ['yesterday', newYear, '2026-12-31', '2026-12-31'],
  ['thisWeek', newYear, '2026-12-28', '2027-01-01'],
  ['lastMonth', newYear, '2026-12-01', '2026-12-31'],
  ['lastYear', newYear, '2026-01-01', '2026-12-31'],
  ['allTime', newYear, '2000-01-01', '2027-01-01'],
  ['allDates', newYear, '', ''],
])('%s, seen on %s', (name, now, from, to) => {
  expect(periodOf(name, now)).toEqual({ from, to });
});
