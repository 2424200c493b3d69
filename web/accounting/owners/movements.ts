import type { Shareholder, ShareholderTransaction } from '../../../domain/records/shareholders.ts';
import { type CurrencyService } from '../../core/currency/currency-service.ts';

/** The partner's name, or his number while nobody knows it. */
export const partnerOf = (partners: readonly Shareholder[], { shareholderId }: ShareholderTransaction) =>
  partners.find(({ id }) => id === shareholderId)?.name ?? `#${shareholderId}`;

/** In its own currency, and what that is in the base currency. */
export function movementAmount(
  currencies: CurrencyService,
  { totalAmount, baseAmount, currencyMode }: ShareholderTransaction,
): string {
  const base = currencies.getBaseCurrency();
  const own = currencies.formatInCurrency(totalAmount, currencyMode || base);
  if (!currencyMode || currencyMode === base) return own;
  return currencies.ltr(`${currencies.ltr(own)} (${currencies.ltr(currencies.formatBase(baseAmount))})`);
}
