import { expect, it } from 'vitest';
import { LastingKey } from './request-key.ts';

it('keeps the key of a request on the next shift and at a new rate, and of no other', () => {
  const key = new LastingKey();
  const first = key.of({ amount: 5, currencyRate: 10_000, shiftId: 1 });
  expect(key.of({ amount: 5, currencyRate: 12_500, shiftId: 2 })).toBe(first);
  expect(key.of({ amount: 6, currencyRate: 12_500, shiftId: 2 })).not.toBe(first);
});
