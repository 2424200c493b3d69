import '@angular/compiler';
import { expect, test } from 'vitest';
import { createServices, fakeLocalStore } from '../../core/testing.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { rateText } from './rate-text.ts';

const euros = { code: 'EUR', rate: 1.25, rateUnit: 'EUR' };
const pounds = { code: 'SYP', rate: 13000, rateUnit: 'USD' };

test.each([
  ['between the main currencies', 'USD', 13000, '$1 = 13,000'],
  ['before any is set', 'USD', 0, '$1 = —'],
  ['quoted per the currency shown', 'EUR', 13000, 'EUR 1 = 1.25 USD'],
  ['quoted per the base', 'SYP', 13000, '$1 = 13,000 SYP'],
])('names the rate %s', async (_which, mode, rate, expected) => {
  fakeLocalStore();
  const currency = createServices(() => null).get(CurrencyService);
  currency.setShopCurrencies({
    baseCurrency: 'USD',
    secondCurrency: 'TRY',
    rateUnit: 'USD',
    decimals: {},
    extra: [euros, pounds],
  });
  if (rate) await currency.setRate(rate);
  currency.setMode(mode);
  expect(rateText(currency)).toBe(expected);
});
