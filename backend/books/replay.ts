/**
 * Corrections, returns and undone documents name the posting that first moved the money or goods: their `origin`. A cash
 * box or shelf is then worth what it would be, had that posting moved the right amount at once. Only what moved since has
 * to be gone through again.
 */
import { all } from '../core/db.ts';

const HOLDERS = { cash_moves: 'currency', stock_moves: 'product_id' } as const;

/** The last posting not after `origin` before which nothing has been corrected since: up to there, what was booked holds. */
export function firstChanged(table: keyof typeof HOLDERS, holder: string | number, origin: number): number {
  const corrections = all<{ posting: number; origin: number }>(
    `SELECT posting_id AS posting, min(origin) AS origin FROM ${table}
     WHERE origin IS NOT NULL AND ${HOLDERS[table]} = :holder GROUP BY posting_id ORDER BY posting_id DESC`,
    { holder },
  );
  return corrections.reduce(
    (first, correction) => (correction.posting >= first ? Math.min(first, correction.origin) : first),
    origin,
  );
}
