import { expect, it } from 'vitest';
import { type ShopCurrencies } from '../../../domain/money.ts';
import { type ExchangeDraft, withAmount, withCurrency, withRate } from './exchange-draft.ts';

const shop: ShopCurrencies = {
  base: 'TRY',
  second: 'USD',
  rate: 32,
  rateUnit: 'USD',
  extras: [{ code: 'EUR', rate: 40, rateUnit: 'EUR' }],
};
const draft = (from: string, to: string, rate: number | null = 32): ExchangeDraft => ({
  from: { currency: from, amount: null },
  to: { currency: to, amount: null },
  rate,
  leading: 'from',
});
const amounts = ({ from, to }: ExchangeDraft) => [from.amount, to.amount];

it.each([
  ['USD', 'TRY', 32, 10, 320],
  ['TRY', 'USD', 32, 320, 10],
  ['TRY', 'USD', 3, 100, 33.33],
  ['TRY', 'USD', 1, 0.005, 0.01],
  ['TRY', 'USD', null, 320, null],
  ['TRY', 'TRY', 32, 320, null],
  ['EUR', 'TRY', 32, 10, null],
  ['USD', 'EUR', 32, 10, null],
])('%s for %s at %s: %s gives %s', (from, to, rate, typed, filled) => {
  expect(amounts(withAmount(shop, draft(from, to, rate), 'from', typed))).toEqual([typed, filled]);
});

it('keeps what was agreed on until the first amount, the rate or a currency changes', () => {
  const filled = withAmount(shop, draft('USD', 'TRY'), 'from', 10);
  const agreed = withAmount(shop, filled, 'to', 310);
  expect(amounts(agreed)).toEqual([10, 310]);
  expect(amounts(withAmount(shop, agreed, 'from', 20))).toEqual([20, 640]);
  expect(amounts(withRate(shop, agreed, 31.5))).toEqual([10, 315]);
  expect(amounts(withCurrency(shop, withCurrency(shop, agreed, 'from', 'EUR'), 'from', 'USD'))).toEqual([
    10, 320,
  ]);
});

it('never exchanges a currency for itself', () => {
  const turned = withCurrency(shop, withAmount(shop, draft('TRY', 'USD'), 'from', 3), 'from', 'USD');
  expect(turned).toMatchObject({ from: { currency: 'USD', amount: 3 }, to: { currency: 'TRY', amount: 96 } });
});

it('fills the first amount from the second where that was typed first', () => {
  const filled = withAmount(shop, draft('USD', 'TRY'), 'to', 320);
  expect(amounts(filled)).toEqual([10, 320]);
  expect(amounts(withAmount(shop, filled, 'from', 11))).toEqual([11, 320]);
});
