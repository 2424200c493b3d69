import { describe, expect, it } from 'vitest';
import {
  type ShopCurrencies,
  convert,
  convertToday,
  formatMoney,
  isZeroIn,
  rateFor,
  rateMeant,
  round,
  roundIn,
} from './money.ts';

const dollarShop: ShopCurrencies = { base: 'USD', second: 'SYP', rate: 110, rateUnit: 'USD', extras: [] };
const poundShop: ShopCurrencies = { base: 'SYP', second: 'USD', rate: 15000, rateUnit: 'USD', extras: [] };
const threeCurrencies: ShopCurrencies = {
  ...poundShop,
  extras: [
    { code: 'TRY', rate: 350, rateUnit: 'TRY' },
    { code: 'EUR', rate: null, rateUnit: 'EUR' },
  ],
};
const oneCurrency: ShopCurrencies = { base: 'JOD', rate: 1, extras: [] };

describe('money', () => {
  it.each([
    ['a dollar shop shows pounds', dollarShop, 2, 'USD', 'SYP', 110, 220],
    ['a dollar shop books pounds', dollarShop, 220, 'SYP', 'USD', 110, 2],
    ['a pound shop books dollars', poundShop, 5, 'USD', 'SYP', 15000, 75000],
    ['a pound shop shows dollars', poundShop, 75000, 'SYP', 'USD', 15000, 5],
    ['the rate given wins over today’s', poundShop, 5, 'USD', 'SYP', 14000, 70000],
    ['an extra currency keeps an older rate of its own', threeCurrencies, 2, 'TRY', 'SYP', 300, 600],
    ['one currency stays as it is', oneCurrency, 7, 'JOD', 'JOD', 1, 7],
    ['no rate, no division by zero', poundShop, 7, 'SYP', 'USD', 0, 7],
  ] as const)('%s', (_name, shop, amount, from, to, rate, expected) => {
    expect(convert(shop, amount, from, to, rate)).toBeCloseTo(expected, 9);
  });

  it('reads a rate given for all currencies as an extra currency’s own', () => {
    const meant = [15000, 1, 0, 300].map(rate => rateMeant(threeCurrencies, 'TRY', rate));
    expect(meant).toEqual([350, 350, 350, 300]);
    expect([1, 14000].map(rate => rateMeant(threeCurrencies, 'USD', rate))).toEqual([15000, 14000]);
  });

  it.each([
    ['TRY', 15000, 'TRY', 15000],
    ['TRY', 300, 'USD', 350],
    ['USD', 350, 'TRY', 15000],
    ['TRY', 1, 'TRY', 350],
  ])('takes for %s of the rate %d, said to be of %s, %d', (code, rate, rateOf, meant) => {
    expect(rateMeant(threeCurrencies, code, rate, rateOf)).toBe(meant);
  });

  it('goes between two foreign currencies through the base', () => {
    expect(convertToday(threeCurrencies, 35, 'TRY', 'USD')).toBeCloseTo((35 * 350) / 15000, 9);
  });

  it('knows which rates are missing', () => {
    expect([
      rateFor(threeCurrencies, 'SYP'),
      rateFor(threeCurrencies, 'EUR'),
      rateFor(poundShop, 'XXX'),
    ]).toEqual([1, 0, 0]);
  });

  it.each([
    [2.5, 0, 3],
    [-2.5, 0, -2],
    [-0.4, 0, 0],
    [1.2345675, 6, 1.234568],
    [0.15 * 1.9, 2, 0.29],
    [-0.285, 2, -0.28],
    [0.2849999, 2, 0.28],
    [1_234_567_890.123456, 6, 1_234_567_890.123456],
    [4_000_000_000.000001, 6, 4_000_000_000.000001],
    [999_999_999_999, 6, 999_999_999_999],
    [NaN, 2, 0],
    [Infinity, 2, 0],
  ])('rounds %d at %d decimals to %d', (value, decimals, expected) => {
    expect(Object.is(round(value, decimals), expected)).toBe(true);
  });

  it('judges zero by what the user sees', () => {
    expect(isZeroIn(dollarShop, 0.0049, 'USD')).toBe(true);
    expect(isZeroIn(dollarShop, 0.005, 'USD')).toBe(false);
    expect(roundIn({ ...dollarShop, decimals: { SYP: 2 } }, 1.005001, 'SYP')).toBe(1.01);
  });

  it.each([
    [dollarShop, 1234.5, 'USD', 'ar', false, '$1,234.50'],
    [dollarShop, -3, 'USD', 'en', true, '-$3.00'],
    [dollarShop, 0.0125, 'USD', 'en', false, '$0.0125'],
    [dollarShop, 0.0125, 'USD', 'en', true, '$0.01'],
    [poundShop, 75000.4, 'SYP', 'ar', false, '75,000 ل.س'],
    [poundShop, 75000.4, 'SYP', 'en', false, 'SYP 75,000'],
    [poundShop, -0.2, 'SYP', 'en', true, 'SYP 0'],
    [poundShop, -750, 'SYP', 'en', true, '-SYP 750'],
    [oneCurrency, NaN, 'JOD', 'en', false, 'JOD 0.000'],
  ] as const)('writes %#', (shop, amount, code, language, exact, expected) => {
    expect(formatMoney(shop, amount, code, language, exact)).toBe(expected);
  });
});
