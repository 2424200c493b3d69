import { expect, it } from 'vitest';
import { totalsText } from './expense-totals.ts';

const currencies = {
  getBaseCurrency: () => 'SYP',
  formatBase: (amount: number | null | undefined) => `${amount} SYP`,
  formatInCurrency: (amount: number | null | undefined, code: string) => `${amount} ${code}`,
  ltr: (text: string) => text,
};

it.each([
  [[], '7 SYP'],
  [['SYP'], '7 SYP'],
  [['USD'], '1 USD ≈ 7 SYP'],
  [['SYP', 'USD'], '1 SYP + 1 USD = 7 SYP'],
])('paid in %j: %s', (paid, text) => {
  const currencyTotals = paid.map(currency => ({ currency, totalAmount: 1 }));
  expect(totalsText({ currencyTotals, totalBaseAmount: 7 }, currencies).replaceAll('\u00a0', ' ')).toBe(text);
});
