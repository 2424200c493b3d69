import { beforeEach, expect, it } from 'vitest';
import { all, insert, one, run } from '../core/db.ts';
import type { Actor } from '../core/http.ts';
import { openTestShop } from '../testing.ts';
import { applyCredit, availableCredit } from './allocation.ts';
import { post } from './posting.ts';

const actor: Actor = { id: 1, username: 'owner', role: 'ADMIN', rights: new Set() };
const at = '2026-03-01T12:00:00';

beforeEach(async () => {
  await openTestShop();
  run(`INSERT INTO clients (id, name, name_key, created_at) VALUES (1, 'A', 'a', '2026')`);
});

const owe = (value: number) =>
  post({
    actor,
    at,
    source: { type: 'BALANCE_ADJUSTMENT', id: 1 },
    party: [{ client: 1, currency: 'USD', amount: value, value }],
    lines: [{ account: '5450', value: -value }],
  });

function payOnAccount(base: number) {
  owe(-base);
  insert(
    `INSERT INTO payments (receipt_number, type, client_id, currency, rate, amount_native, base_amount, cash_value,
       at, user_id, created_at)
     VALUES (1, 'IN', 1, 'USD', 1, :base, :base, :base, :at, 1, :at)`,
    { base, at },
  );
}

function sellOnCredit(total: number): number {
  owe(total);
  return insert(
    `INSERT INTO sales (type, at, created_at, client_id, currency, rate, subtotal, total, total_native, user_id)
     VALUES ('SALE', :at, :at, 1, 'USD', 1, :total, :total, :total, 1)`,
    { total, at },
  );
}

it.each([
  ['a payment and another credit', 0, [30], 20, 100, { linked: 30, credit: 20 }, 'PARTIAL', []],
  ['parts of payments, oldest first', 0, [30, 50], 0, 40, { linked: 40, credit: 0 }, 'PAID', [40]],
  ['only what an older debt leaves', 25, [30], 0, 40, { linked: 5, credit: 0 }, 'PARTIAL', [25]],
  ['nothing when there is none', 10, [], 0, 40, { linked: 0, credit: 0 }, 'UNPAID', []],
] as const)('settles a sale from %s', (_name, debt, payments, otherCredit, total, used, status, left) => {
  owe(debt - otherCredit);
  payments.forEach(payOnAccount);
  const sale = sellOnCredit(total);
  expect(applyCredit(sale)).toEqual(used);
  expect(one('SELECT payment_status, paid FROM sales WHERE id = :sale', { sale })).toEqual({
    payment_status: status,
    paid: used.linked + used.credit,
  });
  expect(all<{ base: number }>('SELECT base_amount AS base FROM payments WHERE sale_id IS NULL')).toEqual(
    left.map(base => ({ base })),
  );
  expect(availableCredit({ client: 1 })).toBe(
    Math.max(0, otherCredit + payments.reduce<number>((a, b) => a + b, 0) - debt - total),
  );
});
