import { describe, expect, it } from 'vitest';
import { businessDate, formatHour12, isDifferentBusinessDay } from './business-day.ts';

describe('business day', () => {
  it.each([
    ['2024-03-10T05:59', 22, 6, '2024-03-09'],
    ['2024-03-10T06:00', 22, 6, '2024-03-10'],
    ['2024-03-01T01:59', 10, 2, '2024-02-29'],
    ['2024-03-10T03:00', 9, 17, '2024-03-10'],
    ['2024-03-10T03:00', null, 6, '2024-03-10'],
    ['2024-03-10T03:00', 6, 6, '2024-03-10'],
    ['2024-03-10', null, 0, '2024-03-10'],
    ['no date', 22, 6, ''],
  ])('%s in a shop open from %s to %s belongs to "%s"', (time, open, close, expected) => {
    expect(businessDate(time, open, close)).toBe(expected);
  });

  it('compares only moments that are dates', () => {
    expect(isDifferentBusinessDay('2024-03-09T23:30', '2024-03-10T01:00', 22, 6)).toBe(false);
    expect(isDifferentBusinessDay('2024-03-09T23:30', '2024-03-10T06:00', 22, 6)).toBe(true);
    expect(isDifferentBusinessDay('no date', '2024-03-10T06:00', 22, 6)).toBe(false);
  });

  it('labels hours on a 12-hour clock', () => {
    const labels = [0, 9, 12, 23, 24, -1].map(hour => formatHour12(hour).replace(/\s/, ' '));
    expect(labels).toEqual(['12:00 AM', '9:00 AM', '12:00 PM', '11:00 PM', '12:00 AM', '11:00 PM']);
  });
});
