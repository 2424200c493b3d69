import { normalizeCode } from '../../../domain/currencies.ts';
import { type ShopCurrencies, isShopCurrency } from '../../../domain/money.ts';

/** What a stored price is shown in: the base currency where none is named, or one that this screen doesn't know. */
export function pricingCurrency(shop: ShopCurrencies, code: string | null | undefined): string {
  const known = normalizeCode(code);
  return isShopCurrency(shop, known) ? known : shop.base;
}
