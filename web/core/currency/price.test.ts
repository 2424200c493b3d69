import { expect, it } from 'vitest';
import { type ShopCurrencies } from '../../../domain/money.ts';
import { countedIn, shownIn } from './price.ts';

const shop: ShopCurrencies = {
  base: 'SYP',
  second: 'USD',
  rate: 13_750,
  rateUnit: 'USD',
  extras: [{ code: 'EUR', rate: 15_000, rateUnit: 'EUR' }],
};

it.each([
  ['its own currency, as it was set', 2130.379207, 'SYP', 'SYP', 2130.379207, 2130],
  ['another one, in cents where they say enough', 82_500, 'SYP', 'USD', 6, 6],
  ['another one, exactly where they don’t', 500, 'SYP', 'USD', 0.036364, 0.04],
  ['a further one, exactly', 1.99, 'USD', 'EUR', 1.824167, 1.82],
  ['its own currency, however large', 999_999_999_999, 'SYP', 'SYP', 999_999_999_999, 999_999_999_999],
  ['the base currency, if it names none', 5000, null, 'SYP', 5000, 5000],
])('shows a price in %s, and counts money to the cent', (_where, price, currency, code, shown, counted) => {
  const set = { price, currency };
  expect([shownIn({ code, shop }, set), countedIn({ code, shop }, set)]).toEqual([shown, counted]);
});
