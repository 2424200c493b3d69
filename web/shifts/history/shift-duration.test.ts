import { expect, test } from 'vitest';
import { shiftDuration } from './shift-duration.ts';

test.each([
  ['2026-03-07T08:00:00', '2026-03-07T08:59:59', '59m'],
  ['2026-03-07T08:00:00', '2026-03-07T09:00:00', '1h\u00a00m'],
  ['2026-03-07T20:00:00', '2026-03-08T22:05:00', '26h\u00a05m'],
  ['', null, '—'],
])('from %s to %s', (openedAt, closedAt, text) =>
  expect(shiftDuration({ openedAt, closedAt }, 'en')).toBe(text),
);
