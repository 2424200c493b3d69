import { type ShopCurrencies, rateFor, round6, roundIn } from '../../domain/money.ts';
import type { DocumentCurrency } from '../../domain/pricing.ts';
import type { PurchaseLineRequest } from '../../domain/records/purchase.ts';
import { defaultPrices, priceCurrency, sellingPrice, setDefaultPrice } from '../catalogue/prices.ts';
import { one } from '../core/db.ts';
import { fromBase, rateInForce, toBase } from '../core/rates.ts';
import { baseUnitOf } from './lines.ts';

/** Sells what was bought at the new prices that came with it. */
export function changeSellingPrices(
  shop: ShopCurrencies,
  items: readonly PurchaseLineRequest[],
  currency: DocumentCurrency,
): void {
  for (const { productId, packagingId, sellingPriceOverride } of items) {
    const packaging = packagingId ?? (productId && baseUnitOf(productId));
    if (packaging && sellingPriceOverride) changePrice(shop, packaging, sellingPriceOverride, currency);
  }
}

/** The price stays in its own currency. One that is as it was, at the decimals of the purchase, changes nothing. */
function changePrice(
  shop: ShopCurrencies,
  packagingId: number,
  base: number,
  { code, rate }: DocumentCurrency,
): void {
  const present = one<{ price: number | null; currency: string | null }>(
    `SELECT ${sellingPrice} AS price, ${priceCurrency} AS currency
     FROM packagings k JOIN products p ON p.id = k.product_id ${defaultPrices} WHERE k.id = :packagingId`,
    { packagingId },
  )!;
  const own = present.currency ?? shop.base;
  const ownRate = own === code ? rate : rateFor(shop, own) || rateInForce(shop, own);
  const shown = (amount: number) => roundIn(shop, fromBase(shop, amount, code, rate), code);
  const isSame = present.price !== null && shown(toBase(shop, present.price, own, ownRate)) === shown(base);
  if (isSame) return;
  setDefaultPrice({
    packagingId,
    price: round6(fromBase(shop, base, own, ownRate)),
    currency: present.currency,
  });
}
