import { beforeEach, describe, expect, it } from 'vitest';
import { all, insert, one, run, transaction } from '../core/db.ts';
import type { Actor } from '../core/http.ts';
import { openTestShop } from '../testing.ts';
import { applyCredit, availableCredit } from './allocation.ts';
import { documentsOf } from './open-documents.ts';
import type { Party } from './parties.ts';
import { post } from './posting.ts';
import { addDocument } from './test-document.ts';

const actor: Actor = { id: 1, username: 'owner', role: 'ADMIN', rights: new Set() };
const at = '2026-03-01T12:00:00';

beforeEach(async () => {
  await openTestShop();
  for (const table of ['clients', 'suppliers'])
    run(`INSERT INTO ${table} (id, name, name_key, created_at) VALUES (1, 'A', 'a', '2026')`);
});

const owe = (party: Party, value: number) =>
  post({
    actor,
    at,
    source: { type: 'BALANCE_ADJUSTMENT', id: 1 },
    party: [{ ...party, currency: 'USD', amount: value, value }],
    lines: [{ account: '5450', value: 'client' in party ? -value : value }],
  });

function payOnAccount(party: Party, base: number) {
  owe(party, -base);
  insert(
    `INSERT INTO payments (receipt_number, type, client_id, supplier_id, currency, rate, amount_native, base_amount, cash_value,
       at, user_id, created_at)
     VALUES (1, 'IN', :client, :supplier, 'USD', 1, :base, :base, :base, :at, 1, :at)`,
    { client: null, supplier: null, ...party, base, at },
  );
}

describe.each<[string, Party]>([
  ['a sale', { client: 1 }],
  ['a purchase', { supplier: 1 }],
])('%s is settled from', (_what, party) => {
  it.each([
    ['a payment and another credit', 0, [30], 20, 100, { linked: 30, credit: 20 }, 'PARTIAL', []],
    ['parts of payments, oldest first', 0, [30, 50], 0, 40, { linked: 40, credit: 0 }, 'PAID', [40]],
    ['only what an older debt leaves', 25, [30], 0, 40, { linked: 5, credit: 0 }, 'PARTIAL', [25]],
    ['nothing when there is none', 10, [], 0, 40, { linked: 0, credit: 0 }, 'UNPAID', []],
  ] as const)('%s', (_name, debt, payments, otherCredit, total, used, status, left) => {
    owe(party, debt - otherCredit);
    payments.forEach(payment => payOnAccount(party, payment));
    const document = transaction(() => {
      const added = { kind: documentsOf(party), id: addDocument(party, total) };
      expect(applyCredit(added)).toEqual(used);
      return added;
    });
    expect(one(`SELECT payment_status, paid FROM ${document.kind}s`)).toEqual({
      payment_status: status,
      paid: used.linked + used.credit,
    });
    const onAccount =
      'SELECT base_amount AS base FROM payments WHERE sale_id IS NULL AND purchase_id IS NULL';
    expect(all<{ base: number }>(onAccount)).toEqual(left.map(base => ({ base })));
    expect(availableCredit(party)).toBe(
      Math.max(0, otherCredit + payments.reduce<number>((a, b) => a + b, 0) - debt - total),
    );
  });
});
