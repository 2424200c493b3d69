import { round6 } from '../../domain/money.ts';
import { firstPostingOf } from '../books/corrections.ts';
import type { DocumentKey } from '../books/open-documents.ts';
import type { CashMove } from '../books/posting.ts';
import { all } from '../core/db.ts';

/** The postings that brought a document's money, its own first, with what each of them has left in the box. */
const sourcesOf = (document: DocumentKey, currency: string): { origin: number; left: number }[] =>
  all(
    `SELECT origin, min(part, (SELECT abs(coalesce(sum(amount_native), 0)) FROM cash_moves m
                               WHERE m.currency = :currency AND (m.posting_id = o.origin OR m.origin = o.origin))) AS left
     FROM (SELECT :own AS origin, 9e99 AS part
           UNION ALL
           SELECT posting_id, sum(amount_native * settled / base_amount) FROM payments
           WHERE ${document.kind}_id = :id AND status = 'ACTIVE' AND currency = :currency GROUP BY posting_id) o`,
    { id: document.id, currency, own: ownPosting(document) },
  );

/** What brought a document's own money and goods. */
export const ownPosting = ({ kind, id }: DocumentKey): number =>
  firstPostingOf({ type: kind === 'sale' ? 'SALE' : 'PURCHASE', id });

/** Money of a document goes back to where it came from: what it was paid with, or the payments that were made for it. */
export function refundOf(document: DocumentKey, moves: readonly CashMove[]): CashMove[] {
  return moves.flatMap(move => {
    const parts: CashMove[] = [];
    const rest = { amount: move.amount, value: move.value };
    const take = (amount: number, origin: number) => {
      const value = amount === rest.amount ? rest.value : round6((move.value * amount) / move.amount);
      parts.push({ ...move, amount, value, origin });
      rest.amount = round6(rest.amount - amount);
      rest.value = round6(rest.value - value);
    };
    for (const { origin, left } of sourcesOf(document, move.currency)) {
      const amount = Math.sign(rest.amount) * round6(Math.min(left, Math.abs(rest.amount)));
      if (amount) take(amount, origin);
    }
    if (rest.amount || rest.value) take(rest.amount, ownPosting(document));
    return parts;
  });
}
