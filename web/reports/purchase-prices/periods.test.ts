import { expect, it } from 'vitest';
import { purchasePeriod } from './periods.ts';

it.each([
  ['last3Months', '2026-05-31', '2026-03-03'],
  ['last3Months', '2028-05-31', '2028-03-02'],
  ['last30Days', '2026-03-15', '2026-02-14'],
  ['allTime', '2026-03-15', '2000-01-01'],
] as const)('%s on %s begins on %s', (preset, day, from) =>
  expect(purchasePeriod(preset, new Date(`${day}T12:00`))).toEqual({ from, to: day }),
);
