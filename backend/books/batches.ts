import { round6 } from '../../domain/money.ts';
import { all, one, run, value } from '../core/db.ts';
import type { StockMove } from './stock.ts';

export interface BatchShare {
  batch: number;
  quantity: number;
}

/** The batches that a movement touches: a new expiry date adds to its own, what leaves takes the earliest first. */
export function batchesFor(move: StockMove): BatchShare[] {
  if (move.quantity === 0) return [];
  if (move.quantity > 0 && move.expiryDate) return incoming(move);
  if (move.quantity > 0) return move.saleLine ? takenBySale(move.saleLine, move) : [];
  const batches = all<BatchShare>(
    `SELECT id AS batch, quantity FROM batches WHERE product_id = :product AND quantity > 0
     ORDER BY expiry_date IS :expiryDate DESC, expiry_date`,
    { product: move.product, expiryDate: move.expiryDate ?? null },
  );
  const isUndated = move.purchaseLine && !move.expiryDate;
  const leaving = isUndated ? beyondUndated(move.product, batches) : -move.quantity;
  return share(batches, leaving).map(({ batch, quantity }) => ({ batch, quantity: -quantity }));
}

/** What was sold before it was received is gone already. */
function incoming(move: StockMove): BatchShare[] {
  const others = all<BatchShare>(
    'SELECT id AS batch, quantity FROM batches WHERE product_id = :product AND quantity > 0',
    { product: move.product },
  );
  const quantity = round6(Math.min(move.quantity, -beyondUndated(move.product, others)));
  return quantity > 0 ? [{ batch: batchOf(move), quantity }] : [];
}

/** What batches still hold beyond the shelf, once goods without a date have left it. */
const beyondUndated = (product: number, batches: readonly BatchShare[]): number =>
  batches.reduce((sum, batch) => sum + batch.quantity, 0) - quantityOf(product);

const quantityOf = (product: number): number =>
  value<number>('SELECT quantity FROM products WHERE id = :product', { product })!;

/** Goods on the shelf that turn out to expire on another day. */
export function redatedBatches(
  product: number,
  units: number,
  from: string | null,
  to: string | null,
): BatchShare[] {
  const batches = all<BatchShare & { expiryDate: string }>(
    'SELECT id AS batch, quantity, expiry_date AS expiryDate FROM batches WHERE product_id = :product',
    { product },
  );
  const old = batches.find(batch => batch.expiryDate === from);
  const there = from ? (old?.quantity ?? 0) : -beyondUndated(product, batches);
  const quantity = round6(Math.min(units, there));
  if (quantity <= 0) return [];
  return [
    ...(old ? [{ batch: old.batch, quantity: -quantity }] : []),
    ...(to ? [{ batch: batchOf({ product, expiryDate: to }), quantity }] : []),
  ];
}

/** What comes back from a sale returns to the batches it was taken from. */
function takenBySale(saleLine: number, move: StockMove): BatchShare[] {
  const taken = all<BatchShare>(
    `SELECT batch_id AS batch, -sum(b.quantity) AS quantity
     FROM sale_lines own
     JOIN sale_lines l ON coalesce(l.original_line_id, l.id) = coalesce(own.original_line_id, own.id)
     JOIN stock_moves m ON m.sale_line_id = l.id AND m.product_id = :product
     JOIN batch_moves b ON b.stock_move_id = m.id
     WHERE own.id = :saleLine GROUP BY batch_id HAVING sum(b.quantity) < 0 ORDER BY batch_id DESC`,
    { saleLine, product: move.product },
  );
  return share(taken, move.quantity);
}

/** Takes a quantity from the batches in their order, as far as they reach. */
function share(batches: readonly BatchShare[], quantity: number): BatchShare[] {
  const shares: BatchShare[] = [];
  for (const { batch, quantity: available } of batches) {
    const taken = Math.min(available, quantity);
    if (taken <= 0) break;
    shares.push({ batch, quantity: round6(taken) });
    quantity = round6(quantity - taken);
  }
  return shares;
}

const batchOf = ({ product, expiryDate }: Pick<StockMove, 'product' | 'expiryDate'>): number =>
  one<{ id: number }>(
    `INSERT INTO batches (product_id, expiry_date, quantity) VALUES (:product, :expiryDate, 0)
     ON CONFLICT DO UPDATE SET quantity = quantity RETURNING id`,
    { product, expiryDate: expiryDate! },
  )!.id;

export function moveBatches(stockMove: number, shares: readonly BatchShare[]): void {
  for (const { batch, quantity } of shares) {
    run('UPDATE batches SET quantity = round(quantity + :quantity, 6) WHERE id = :batch', {
      batch,
      quantity,
    });
    run(
      'INSERT INTO batch_moves (stock_move_id, batch_id, quantity) VALUES (:stockMove, :batch, :quantity)',
      {
        stockMove,
        batch,
        quantity,
      },
    );
  }
}
