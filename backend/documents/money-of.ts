import { type CashMove, shareOfCash } from '../books/cash.ts';
import type { Holding } from '../books/book-value.ts';
import { type DocumentKey, RETURN_SOURCE } from '../books/open-documents.ts';
import { one } from '../core/db.ts';

/** What of a document's money is in the box of a currency: its own, less refunds, and payments that were made for it. */
const countedOf = ({ kind, id }: DocumentKey, currency: string): Holding =>
  one(
    `SELECT round(coalesce(sum(amount), 0), 6) AS amount, round(coalesce(sum(value), 0), 6) AS value FROM (
       SELECT amount_native AS amount, book_value AS value FROM cash_moves m JOIN postings p ON p.id = m.posting_id
       WHERE m.currency = :currency
         AND ((source_type = '${kind.toUpperCase()}' AND source_id = :id)
              OR (source_type = '${RETURN_SOURCE[kind]}' AND source_id IN (SELECT id FROM ${kind}s WHERE original_id = :id)))
       UNION ALL
       SELECT m.amount_native * part, m.book_value * part
       FROM (SELECT m.amount_native, m.book_value,
                    p.amount_native * settled / base_amount / abs(m.amount_native) AS part
             FROM payments p JOIN cash_moves m ON m.posting_id = p.posting_id
             WHERE ${kind}_id = :id AND status = 'ACTIVE' AND p.currency = :currency AND m.amount_native <> 0) m)`,
    { id, currency },
  )!;

/**
 * Money of a document that goes back counts as what it came in at, whatever its box is worth by now. Where an edit pays
 * the same money out anew, that part keeps its value as well.
 */
export const moneyOf = (document: DocumentKey, moves: readonly CashMove[]): CashMove[] =>
  moves.map(move => {
    const counted = countedOf(document, move.currency);
    const goesBack = counted.amount * move.amount < 0;
    const isPaidAnew = moves.length > 1 && counted.amount < 0 && move.amount < 0;
    return goesBack || isPaidAnew ? { ...move, known: shareOfCash(counted, move.amount) } : move;
  });
