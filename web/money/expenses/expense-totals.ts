import { type CurrencyTotal } from '../../../domain/records/expense.ts';
import { type CurrencyService } from '../../core/currency/currency-service.ts';

interface Totals {
  currencyTotals: readonly CurrencyTotal[];
  totalBaseAmount: number;
}

/** What was paid in each currency, and what that is together: "$20.00 + SYP 5,000 = SYP 205,000". */
export function totalsText(
  { currencyTotals, totalBaseAmount }: Totals,
  currencies: Pick<CurrencyService, 'formatBase' | 'formatInCurrency' | 'getBaseCurrency' | 'ltr'>,
): string {
  /** Lines break between amounts, never within one. */
  const whole = (amount: string) => currencies.ltr(amount.replaceAll(' ', '\u00a0'));
  const paid = currencyTotals.map(({ totalAmount, currency }) =>
    whole(currencies.formatInCurrency(totalAmount, currency)),
  );
  const base = whole(currencies.formatBase(totalBaseAmount));
  if (!paid.length) return base;
  if (paid.length > 1) return `${paid.join(' + ')} = ${base}`;
  const isBase = currencyTotals[0]!.currency === currencies.getBaseCurrency();
  return isBase ? base : `${paid[0]} ≈ ${base}`;
}
