import type { StatementMovementKind } from '../../domain/records/statement.ts';
import { type Party, belongsTo } from '../books/parties.ts';
import { all } from '../core/db.ts';

/** One effect on a party's balance, from its document. Above 0 it raises the balance. */
export interface Entry {
  kind: StatementMovementKind;
  /** The number of the document. */
  id: number;
  at: string;
  currency: string;
  native: number;
  base: number;
  /** An exchange difference has no amount in its own currency. */
  fx: number;
  /** The sale that it belongs to, or that it settles. */
  sale: number | null;
  /** Of a sale that was cancelled: shown on demand, and without effect. */
  cancelled: number;
  note: string | null;
  receipt: number | null;
}

/**
 * A cancelled sale leaves a trace only where other cash went back than came in with it: a return refunded a payment that
 * was unlinked later, or more had been paid than the sale came to.
 */
const cancelledCash = `
  SELECT 5, 'REFUND', s.id, r.at, s.currency, s.refunded_native - s.counter_native, s.refunded - s.counter, 0, NULL, 0,
         NULL, NULL
  FROM sales s JOIN sales r ON r.original_id = s.id AND r.reversal
  WHERE s.client_id = :party AND abs(s.refunded - s.counter) > 1e-6`;

const sales = `
  SELECT 1 AS place, iif(status = 'CANCELLED', 'CANCELLED_PAIR', 'SALE') AS kind, id, at, currency,
         total_native AS native, total AS base, 0 AS fx, id AS sale, status = 'CANCELLED' AS cancelled,
         NULL AS note, NULL AS receipt
  FROM sales WHERE client_id = :party AND type = 'SALE'
  UNION ALL
  SELECT 2, 'COUNTER_CASH', id, at, currency, -counter_native, -counter, 0, id, status = 'CANCELLED', NULL, NULL
  FROM sales WHERE client_id = :party AND type = 'SALE' AND counter <> 0
  UNION ALL
  ${cancelledCash}`;

/** Goods that came back: all that they took off the balance, and the part of it that was paid out. */
const returns = `
  SELECT 4, 'RETURN', r.id, r.at, r.currency, coalesce(sum(m.amount_native), 0) - r.counter_native,
         coalesce(sum(m.value), 0) - r.counter, 0, s.id, 0, NULL, NULL
  FROM sales r JOIN sales s ON s.id = r.original_id AND s.status = 'ACTIVE'
  LEFT JOIN postings p ON p.source_type = 'RETURN' AND p.source_id = r.id
  LEFT JOIN party_moves m ON m.posting_id = p.id
  WHERE r.client_id = :party GROUP BY r.id
  UNION ALL
  SELECT 5, 'REFUND', r.id, r.at, r.currency, r.counter_native, r.counter, 0, s.id, 0, NULL, NULL
  FROM sales r JOIN sales s ON s.id = r.original_id AND s.status = 'ACTIVE'
  WHERE r.client_id = :party AND r.counter <> 0`;

const paymentsAndAdjustments = (own: string) => `
  SELECT 6 AS place, 'PAYMENT' AS kind, id, at, currency, -amount_native AS native, -base_amount AS base, 0 AS fx,
         sale_id AS sale, 0 AS cancelled, notes AS note, receipt_number AS receipt
  FROM payments WHERE ${own} AND status = 'ACTIVE'
  UNION ALL
  SELECT 0, 'ADJUSTMENT', a.id, p.at, a.currency, sign * a.amount_native, sign * a.amount, a.type = 'FX_DIFFERENCE',
         a.sale_id, 0, a.note, NULL
  FROM (SELECT *, iif((client_id IS NULL) = (direction = 'CREDIT'), 1, -1) AS sign FROM adjustments WHERE ${own}) a
  JOIN postings p ON p.source_id = a.id AND p.source_type IN ('BALANCE_ADJUSTMENT', 'SUPPLIER_BALANCE_ADJUSTMENT')
  LEFT JOIN sales s ON s.id = a.sale_id WHERE s.status IS NOT 'CANCELLED'`;

/** All that ever changed the balance, oldest first. */
export function entriesOf(party: Party): Entry[] {
  const [own, params] = belongsTo(party);
  const documents = 'client' in party ? `UNION ALL ${sales} UNION ALL ${returns}` : '';
  return all(`${paymentsAndAdjustments(own)} ${documents} ORDER BY at, place, receipt, id`, params);
}

export interface OpenSale {
  id: number;
  at: string;
  total: number;
  totalNative: number;
  remaining: number;
  credit: number;
  paid: number;
  returned: number;
  status: 'PARTIAL' | 'UNPAID';
  itemCount: number;
}

export const openSalesOf = (party: Party): OpenSale[] =>
  'client' in party
    ? all(
        `SELECT id, at, total, total_native AS totalNative, remaining, credit, counter + linked + credit AS paid,
                returned_debt AS returned, payment_status AS status,
                (SELECT count(*) FROM sale_lines WHERE sale_id = s.id AND quantity > 0) AS itemCount
         FROM sales s WHERE client_id = :client AND remaining > 0 ORDER BY at, id`,
        party,
      )
    : [];

export interface Item {
  sale: number;
  name: string;
  quantity: number;
  price: number;
  total: number;
  /** The sale's own currency for one of the base. */
  ratio: number;
}

export const itemsOf = (documents: readonly number[]): Item[] =>
  all(
    `SELECT l.sale_id AS sale, coalesce(l.custom_name, l.product_name) AS name, l.quantity, l.price, l.total,
            iif(s.total = 0, 1, s.total_native / s.total) AS ratio
     FROM sale_lines l JOIN sales s ON s.id = l.sale_id
     WHERE l.sale_id IN (SELECT value FROM json_each(:documents)) AND l.quantity > 0 ORDER BY l.id`,
    { documents: JSON.stringify(documents) },
  );
