import { describe, expect, it } from 'vitest';
import type { ShopCurrencies } from './money.ts';
import { discountOn, isWithinCap, roundingCapFor, settledBy, totalOf } from './pricing.ts';

const shop: ShopCurrencies = { base: 'USD', second: 'SYP', rate: 10_000, rateUnit: 'USD', extras: [] };
const dollars = { code: 'USD', rate: 1 };
const pounds = { code: 'SYP', rate: 13_000 };

describe('pricing', () => {
  it.each([
    [{ type: 'PERCENTAGE', value: 10 }, 200, 20],
    [{ type: 'PERCENTAGE', value: 150 }, 200, 200],
    [{ type: 'FIXED', value: 2_600_000 }, 200, 200],
    [{ type: 'FIXED', value: 26_000 }, 200, 2],
    [{ type: 'FIXED', value: 0 }, 200, 0],
    [{ type: 'NONE', value: 10 }, 200, 0],
    [{ type: 'PERCENTAGE', value: 10 }, 0, 0],
  ] as const)('grants %j on %d: %d', (discount, subtotal, expected) => {
    expect(discountOn(shop, subtotal, discount, pounds)).toBe(expected);
  });

  it.each([
    ['a computed total keeps its decimals in the books', 3.33333, pounds, null, [3.33333, 43_333, 0]],
    ['a total in the base currency is what is paid', 3.33333, dollars, null, [3.33, 3.33, 0]],
    ['the computed total typed again is no rounding', 3.33333, pounds, 43_333, [3.33333, 43_333, 0]],
    ['a round figure is', 3.5, pounds, 45_000, [3.461538, 45_000, -0.038462]],
  ] as const)('%s', (_name, computed, currency, amountToCharge, [total, totalNative, rounding]) => {
    expect(totalOf(shop, computed, currency, amountToCharge)).toEqual({ total, totalNative, rounding });
  });

  it('settles everything with everything, and a part with its share', () => {
    const total = totalOf(shop, 3.33333, pounds);
    expect([43_333, 50_000, 0].map(paid => settledBy(shop, paid, total, 'SYP'))).toEqual([
      3.33333, 3.33333, 0,
    ]);
    expect(settledBy(shop, 13_000, total, 'SYP')).toBeCloseTo(1, 4);
  });

  it('limits rounding by the currency’s own cap, else by its strength', () => {
    const caps = { USD: 2, EUR: null, TRY: 'x', JOD: '' } as unknown as Record<string, number>;
    const capOf = (code: string) => roundingCapFor({ capUsd: 1, capSyp: 500, caps }, code, code !== 'SYP');
    expect(['USD', 'EUR', 'TRY', 'JOD', 'SYP'].map(capOf)).toEqual([2, 1, 1, 0, 500]);
    expect([isWithinCap(-500, 500), isWithinCap(500.01, 500), isWithinCap(1e9, 0)]).toEqual([
      true,
      false,
      true,
    ]);
  });
});
