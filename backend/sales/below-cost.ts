import { convertToday } from '../../domain/money.ts';
import { currentCost } from '../catalogue/recipes.ts';
import { one } from '../core/db.ts';
import { shopCurrencies } from '../core/rates.ts';

export interface PricedLine {
  productId: number;
  packagingId?: number | null;
  /** In the base currency. */
  unitPrice: number;
}

/** The places of the lines that are sold at a loss, for a till whose user may not know what goods cost. */
export function linesBelowCost(lines: readonly PricedLine[]): number[] {
  const shop = shopCurrencies();
  return lines.flatMap(({ productId, packagingId, unitPrice }, index) => {
    const own = one<{ cost: number; currency: string | null }>(
      `SELECT ${currentCost} * coalesce((SELECT factor FROM packagings WHERE id = :packagingId), 1) AS cost,
              pricing_currency AS currency FROM products p WHERE id = :productId`,
      { productId, packagingId: packagingId ?? null },
    );
    const cost = own ? convertToday(shop, own.cost, own.currency ?? shop.base, shop.base) : 0;
    return unitPrice < cost - 1e-6 ? [index] : [];
  });
}
