import { pricingCurrency } from '../../domain/money.ts';
import { nextNumber } from '../core/counters.ts';
import { one, run, value } from '../core/db.ts';
import { shopCurrencies } from '../core/rates.ts';
import { invalid, notFound } from '../core/refusal.ts';

/** SQL for a packaging `k` of a product `p`: its own and its base unit's price in the default list. */
export const defaultPrices = `
  LEFT JOIN prices own ON own.packaging_id = k.id
    AND own.price_list_id = (SELECT id FROM price_lists WHERE is_default)
  LEFT JOIN prices base ON base.price_list_id = (SELECT id FROM price_lists WHERE is_default)
    AND base.packaging_id = (SELECT id FROM packagings WHERE product_id = k.product_id AND deleted_at IS NULL
                             ORDER BY position LIMIT 1)`;

/** SQL: the price to sell at. A unit without one costs as much as the base units in it. */
export const sellingPrice = 'coalesce(own.price, round(base.price * k.factor, 6))';

/** SQL: the currency that the unit is priced in, or would be. Null is the base currency. */
export const priceCurrency = `
  CASE WHEN own.price IS NOT NULL THEN own.currency
       WHEN base.price IS NOT NULL THEN base.currency ELSE p.pricing_currency END`;

export interface PriceRequest {
  packagingId: number;
  price: number;
  /** Absent: the one that the price had, or would have. */
  currency?: string | null;
}

/** The only way to a price: one unit of a packaging in one list. */
export function setPrice(list: number, { packagingId, price, currency }: PriceRequest): void {
  if (!(price >= 0 && price <= 1e12)) throw invalidPrice();
  const stored = one<{ product: number; currency: string | null }>(
    `SELECT p.id AS product,
            coalesce((SELECT coalesce(currency, '') FROM prices WHERE price_list_id = :list AND packaging_id = k.id),
                     ${priceCurrency}) AS currency
     FROM packagings k JOIN products p ON p.id = k.product_id ${defaultPrices}
     WHERE k.id = :packagingId AND k.deleted_at IS NULL AND p.deleted_at IS NULL AND NOT p.system`,
    { list, packagingId },
  );
  if (!stored || !value('SELECT 1 FROM price_lists WHERE id = :list', { list })) throw notFound();
  const shop = shopCurrencies();
  const code = pricingCurrency(shop, currency || stored.currency);
  run(
    `INSERT INTO prices (price_list_id, packaging_id, price, currency) VALUES (:list, :packagingId, :price, :currency)
     ON CONFLICT DO UPDATE SET price = excluded.price, currency = excluded.currency`,
    { list, packagingId, price, currency: code === shop.base ? null : code },
  );
  touchProduct(stored.product);
}

export function removePrice(list: number, packagingId: number): void {
  run('DELETE FROM prices WHERE price_list_id = :list AND packaging_id = :packagingId', {
    list,
    packagingId,
  });
  const product = value<number>('SELECT product_id FROM packagings WHERE id = :packagingId', { packagingId });
  if (product) touchProduct(product);
}

/** Tells the tills' catalogue that something about a product changed. */
export function touchProduct(id: number): void {
  run('UPDATE products SET changed_seq = :seq WHERE id = :id', { id, seq: nextNumber('stockFeed') });
}

const invalidPrice = () => invalid(['Enter a price of 0 or more.', 'أدخل سعراً لا يقل عن 0.']);
