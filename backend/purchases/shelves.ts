import { all } from '../core/db.ts';
import { insufficientStock } from '../stock/needs.ts';

interface Leaving {
  product: number;
  /** In base units; below 0 the shelf gets some. */
  units: number;
}

/** Products that the shop has less of than would leave. What belongs to a consignor can't go back to another supplier. */
export const missingFor = (leaving: readonly Leaving[]) =>
  all<{ id: number; name: string; baseUnit: string; quantity: number }>(
    `SELECT p.id, name, base_unit AS baseUnit, round(quantity - consigned, 6) AS quantity
     FROM (SELECT value ->> 'product' AS product, sum(value ->> 'units') AS units FROM json_each(:leaving) GROUP BY 1) l
     JOIN products p ON p.id = l.product WHERE units > 0 AND round(units, 6) > round(quantity - consigned, 6)`,
    { leaving: JSON.stringify(leaving) },
  );

export function refuseMissing(leaving: readonly Leaving[]): void {
  const [missing] = missingFor(leaving);
  if (missing) throw insufficientStock(missing);
}
