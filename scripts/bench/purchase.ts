import type { LightMyRequestResponse } from 'fastify';
import { all } from '../../backend/core/db.ts';
import type { PurchaseRequest } from '../../domain/records/purchase.ts';
import { type Figure, time } from './measure.ts';

/** A long delivery note. */
export async function measurePurchase(
  buy: (request: PurchaseRequest) => Promise<LightMyRequestResponse>,
): Promise<Figure> {
  const goods = all<{ id: number }>('SELECT id FROM products WHERE quantity > 0 ORDER BY id LIMIT 200');
  const items = goods.map(({ id }) => ({ productId: id, quantity: 12, costPerItem: 90 }));
  const value = await time(5, async () => {
    const answer = await buy({ items, currencyMode: 'SYP', currencyRate: 1, discountType: 'NONE' });
    if (answer.statusCode !== 200) throw new Error(answer.body);
  });
  return { what: `POST /purchases with ${items.length} lines`, value, unit: 'ms', most: 1000 };
}
