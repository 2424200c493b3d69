import { insert } from '../core/db.ts';
import { DOCUMENT_KINDS } from './open-documents.ts';
import { type Party, kindOf } from './parties.ts';
import { post } from './posting.ts';

/** A sale or purchase of one free-text item, for tests. Nothing was paid on it yet. */
export function addDocument(party: Party, total: number, currency = 'USD', rate = 1, native = total): number {
  const owner = kindOf(party);
  const kind = DOCUMENT_KINDS[owner];
  const at = '2026-03-01T12:00:00';
  const id = insert(
    `INSERT INTO ${kind}s (type, at, created_at, ${owner}_id, currency, rate, subtotal, total, total_native, user_id)
     VALUES (:type, :at, :at, :party, :currency, :rate, :total, :total, :native, 1)`,
    { type: kind.toUpperCase(), at, party: Object.values(party)[0]!, currency, rate, total, native },
  );
  const isSale = kind === 'sale';
  insert(
    isSale
      ? `INSERT INTO sale_lines (sale_id, product_id, product_name, custom_name, factor, base_unit, quantity, price,
           total, charged, kind)
         VALUES (:id, 1, 'Flour', 'Flour', 1, 'piece', 1, :total, :total, :total, 'CUSTOM')`
      : `INSERT INTO purchase_lines (purchase_id, custom_name, quantity, cost, total, charged, landed_total)
         VALUES (:id, 'Flour', 1, :total, :total, :total, :total)`,
    { id, total },
  );
  post({
    actor: { id: 1, username: 'owner', role: 'ADMIN', rights: new Set() },
    at,
    source: { type: isSale ? 'SALE' : 'PURCHASE', id },
    party: [{ ...party, currency, amount: native, value: total }],
    lines: [isSale ? { account: '4100', value: -total } : { account: '5250', value: total }],
  });
  return id;
}
