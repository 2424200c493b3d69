import { afterAll, afterEach, expect, it } from 'vitest';
import { PERMISSIONS } from '../domain/permissions.ts';
import type { CashDrawerRow } from '../domain/records/dashboard.ts';
import type { Sale } from '../domain/records/sale.ts';
import type {
  AvailableToWithdrawBreakdown,
  Shareholder,
  ShareholderStatement,
} from '../domain/records/shareholders.ts';
import type { AccountStatement } from '../domain/records/statement.ts';
import { findDifferences, findUnexplainedBalances } from './books/proof.ts';
import { localDateTime, setClock } from './core/clock.ts';
import { all, insert, one, run, value } from './core/db.ts';
import { resultOf } from './reports/result.ts';
import { openTestShop } from './testing.ts';

/**
 * Throws every event that moves goods or money at the real routes, in any order, and recomputes the books after each.
 * `SEED=5 EVENTS=2000` runs another shop; a failure names its seed and what happened last.
 */
const seeds = process.env.SEED ? [Number(process.env.SEED)] : [1, 2, 3];
const events = Number(process.env.EVENTS ?? 150);

/** How often each kind of event succeeded, over all seeds. */
const done = new Map<string, number>();

afterEach(() => setClock(() => new Date()));
afterAll(() => {
  const neverDone = [...done].filter(([, times]) => times === 0);
  if (!process.env.SEED) expect(neverDone).toEqual([]);
});

it.each(seeds)('the books hold after any order of events (seed %d)', { timeout: 300_000 }, async seed => {
  const random = seededRandom(seed);
  const chance = (probability: number) => random() < probability;
  const pick = <Item>(items: readonly Item[]): Item => items[Math.floor(random() * items.length)]!;
  const between = (low: number, high: number, decimals = 2) =>
    Number((low + random() * (high - low)).toFixed(decimals));

  let time = new Date('2025-12-31T08:00:00').getTime();
  setClock(() => new Date(time));
  const base = pick(['USD', 'SYP']);
  const shop = await openTestShop();
  const send = shop.admin;
  const rates: Record<string, number> = { USD: 10_000, SYP: 10_000, EUR: 1.25 };
  await send('POST', '/installation-setup/complete', {
    ...{
      baseCurrency: base,
      secondCurrency: base === 'USD' ? 'SYP' : 'USD',
      appName: 'A',
      phone: '',
      address: '',
    },
  });
  await send('PUT', '/exchange-rate-settings', { rate: rates.SYP });
  if (base === 'SYP') rates.EUR = 12_000;
  await send('POST', '/currencies', { code: 'EUR', rate: rates.EUR });
  const hours = pick([
    { openHour: null, businessDayStartHour: 0 },
    { openHour: 17, businessDayStartHour: 4 },
  ]);
  await send('PUT', '/cash-book-settings', hours);
  const scale = base === 'USD' ? 1 : 10_000;
  const currency = () => {
    const currencyMode = pick(['USD', 'SYP', 'EUR']);
    return { currencyMode, currencyRate: currencyMode === base ? 1 : rates[currencyMode]! };
  };
  /** Worth about `dollars`, at the decimals of its currency. */
  const amountIn = (code: string, dollars: number) =>
    code === 'SYP' ? Math.round(dollars * 10_000) : Number(dollars.toFixed(2));

  await send('POST', '/admin/users', { username: 'till', password: 'secret1' });
  run(
    `INSERT INTO user_rights SELECT users.id, value FROM users, json_each(:rights) WHERE username = 'till'`,
    {
      rights: JSON.stringify(PERMISSIONS.map(({ key }) => key)),
    },
  );
  const till = shop.as(
    (await send('POST', '/auth/login', { username: 'till', password: 'secret1' })).body.token,
  );

  const add = async (body: object) => {
    const answer = await send('POST', '/products', {
      ...{
        baseUnit: 'piece',
        categoryId: 1,
        packagings: [
          { name: 'piece', conversionFactor: 1 },
          { name: 'box', conversionFactor: 12 },
        ],
      },
      ...body,
    });
    expect(answer.status, JSON.stringify(answer.body)).toBe(200);
    return answer.body;
  };
  const rice = await add({ name: 'Rice', costPrice: 2.37 * scale, openingQuantity: 400 });
  const tea = await add({
    name: 'Tea',
    costPrice: 0.7,
    pricingCurrency: 'USD',
    openingQuantity: 90,
    openingStockExpiryDate: '2026-08-01',
  });
  const cup = await add({
    name: 'Cup',
    recipeYield: 3,
    ingredients: [{ ingredientProductId: tea.id, quantity: 0.7 }],
  });
  const salt = await add({ name: 'Salt', costPrice: 0.4, pricingCurrency: 'EUR', openingQuantity: 20 });
  const cut = await add({ name: 'Haircut', costPrice: scale, trackStock: false });
  run(`UPDATE products SET quantity = quantity + 15, consigned = 15 WHERE id = :id`, { id: tea.id });
  run(
    `INSERT INTO stock_moves (posting_id, product_id, reason, quantity, consigned, value, book_value)
     SELECT min(id), :id, 'PURCHASE', 15, 15, 0, 0 FROM postings`,
    { id: tea.id },
  );
  const clients = await Promise.all(
    ['A', 'B'].map(async name => (await send('POST', '/clients', { name })).body.id),
  );

  const supplier = (await send('POST', '/suppliers', { name: 'S', openingBalance: 9 * scale })).body.id;
  const partner = insert(`INSERT INTO shareholders (name, percentage) VALUES ('P', 60)`);
  const otherPartner = insert(`INSERT INTO shareholders (name, percentage) VALUES ('Q', 40)`);

  const line = () => {
    const product = pick([rice, rice, tea, cup, cut, salt]);
    return {
      productId: product.id,
      packagingId: pick(product.packagings as { id: number }[]).id,
      quantity: chance(0.3) ? between(0.1, 4, 3) : Math.ceil(random() * 4),
      unitPrice: between(0.5 * scale, 6 * scale, 6),
    };
  };
  const discount = () =>
    pick([{ discountType: 'NONE' }, { discountType: 'PERCENTAGE', discountValue: between(0, 30) }]);
  const anySale = (condition = 'true') =>
    value<number>(
      `SELECT id FROM sales WHERE ${condition} ORDER BY (id * ${Math.ceil(random() * 997)}) % 1009 LIMIT 1`,
    ) ?? 0;
  const anyOf = (table: string) =>
    value<number>(`SELECT id FROM ${table} ORDER BY (id * ${Math.ceil(random() * 997)}) % 1009 LIMIT 1`) ?? 0;

  const someDay = () => (chance(0.3) ? localDateTime(new Date(time - 86_400_000)).slice(0, 10) : undefined);
  const anyCapital = () => {
    const id = anyOf('owner_transactions');
    const owner = value<number>('SELECT shareholder_id FROM owner_transactions WHERE id = :id', { id });
    return `${owner ?? 1}/transactions/${id || 1}`;
  };

  const kinds: Record<
    string,
    () => Promise<[method: 'POST' | 'PUT' | 'DELETE', path: string, body?: object]>
  > = {
    sell: async () => {
      const money = currency();
      const items = Array.from({ length: Math.ceil(random() * 3) }, line);
      const clientId = chance(0.7) ? pick(clients) : undefined;
      const paidAmount = !clientId || chance(0.4) ? 1e9 : amountIn(money.currencyMode, between(0, 20));
      const past = new Date(time - 86_400_000 * random()).toISOString().slice(0, 19);
      return [
        'POST',
        '/sales',
        {
          ...{ ...money, ...discount(), items, clientId, paidAmount },
          ...(chance(0.2) && { amountToCharge: amountIn(money.currencyMode, between(0, 30, 0)) }),
          ...(chance(0.15) && { createdAt: past }),
          ...(chance(0.1) && { saleDate: past }),
        },
      ];
    },
    return: async () => {
      const id = anySale(`type = 'SALE' AND status = 'ACTIVE'`);
      const { body: items } = await send('GET', `/sales/${id}/returnable-items`);
      const back = (Array.isArray(items) ? items : []).filter(
        item => item.availableToReturn > 0 && chance(0.7),
      );
      return [
        'POST',
        `/sales/${id}/return`,
        {
          items: back.map(item => ({
            saleItemId: item.saleItemId,
            quantity: chance(0.6) ? item.availableToReturn : between(0.01, item.availableToReturn, 3),
          })),
        },
      ];
    },
    cancel: async () => ['POST', `/sales/${anySale()}/cancel`, { backdateToOriginal: chance(0.5) }],
    edit: async () => {
      const id = anySale(`type = 'SALE' AND status = 'ACTIVE' AND linked = 0`);
      const sale: Sale = (await send('GET', `/sales/${id}`)).body;
      const kept = (sale.items ?? []).filter(item => item.editLocked || chance(0.8));
      return [
        'PUT',
        `/sales/${id}`,
        {
          ...{
            currencyMode: sale.currencyMode,
            clientId: chance(0.8) ? sale.clientId : pick([...clients, undefined]),
          },
          currencyRate:
            chance(0.8) || sale.currencyMode === base
              ? sale.currencyRate
              : sale.currencyRate! * between(0.8, 1.2),
          ...(chance(0.7)
            ? { discountType: sale.discountType, discountValue: sale.discountValue }
            : discount()),
          ...(chance(0.2) && { saleDate: new Date(time - 86_400_000 * random()).toISOString().slice(0, 19) }),
          ...(chance(0.7) && {
            paidAmount: chance(0.5) ? sale.paidAmountDisplay : amountIn(sale.currencyMode!, between(0, 20)),
          }),
          settleRemainderAsDiscount: chance(0.2),
          items: [
            ...kept.map(item => ({
              ...{ id: item.id, productId: item.productId, packagingId: item.packaging?.id },
              quantity: item.editLocked || chance(0.5) ? item.quantity : between(0.1, 5, 3),
              unitPrice: item.editLocked || chance(0.7) ? item.priceAtSale : between(scale, 5 * scale),
            })),
            ...(chance(0.3) ? [line()] : []),
          ],
        },
      ];
    },
    pay: async () => {
      const money = currency();
      const clientId = pick(clients);
      const saleId = chance(0.4) ? anySale(`client_id = ${clientId} AND remaining > 0`) : undefined;
      return [
        'POST',
        '/payments',
        {
          ...{ ...money, totalAmount: amountIn(money.currencyMode, between(0.5, 30)) },
          ...(saleId || chance(0.8)
            ? { type: 'IN', clientId, saleId }
            : { type: 'OUT', supplierId: supplier }),
          ...(chance(0.1) && {
            paymentDate: new Date(time - 86_400_000 * random()).toISOString().slice(0, 19),
          }),
        },
      ];
    },
    unlink: async () => ['POST', `/payments/${anyOf('payments')}/unlink`, {}],
    cancelPayment: async () => ['POST', `/payments/${anyOf('payments')}/cancel`, { reason: 'wrong' }],
    adjustBalance: async () => {
      const money = currency();
      const isRefund = chance(0.2);
      return [
        'POST',
        pick([...clients.map(id => `/clients/${id}`), `/suppliers/${supplier}`]) + '/adjustments',
        {
          ...{ ...money, amount: amountIn(money.currencyMode, between(0.1, 5)), cashRefund: isRefund },
          direction: pick(['DEBIT', 'CREDIT']),
          type: pick(['CREDIT_MEMO', 'DEBIT_MEMO', 'CORRECTION', 'FX_DIFFERENCE']),
        },
      ];
    },
    correctCount: async () => [
      'POST',
      '/stock-adjustments/opening-stock-correction',
      { productId: pick([rice, tea]).id, countedQuantity: between(0, 500, 3) },
    ],
    writeOff: async () => {
      const saleId = anySale('remaining > 0 AND returned < total');
      const client = value<number>('SELECT client_id FROM sales WHERE id = :saleId', { saleId }) ?? 1;
      const type = chance(0.5) ? 'FX_DIFFERENCE' : undefined;
      return ['POST', `/clients/${client}/adjustments`, { saleId, type }];
    },
    adjustStock: async () => [
      'POST',
      '/stock-adjustments',
      {
        ...{ productId: pick([rice, tea]).id, quantityChange: between(-4, 20, 3) },
        reason: pick(['DAMAGED', 'LOSS', 'FOUND', 'MANUAL_CORRECTION']),
      },
    ],
    takeGoods: async () => [
      'POST',
      '/stock-adjustments/owner-withdrawal',
      {
        shareholderId: partner,
        items: [rice, pick([tea, salt])].map(({ id }) => ({
          productId: id,
          quantityChange: -between(0.001, 5, 3),
        })),
      },
    ],
    putGoodsBack: async () => [
      'POST',
      `/stock-adjustments/${anyOf(`(SELECT id FROM stock_moves WHERE reason = 'OWNER_WITHDRAWAL')`)}/undo-owner-withdrawal`,
    ],
    removeProduct: async () => {
      const quantityChange = -value<number>('SELECT quantity FROM products WHERE id = :id', { id: salt.id })!;
      await send('POST', '/stock-adjustments', { productId: salt.id, quantityChange, reason: 'LOSS' });
      return ['DELETE', `/products/${salt.id}`];
    },
    adjustCost: async () => [
      'POST',
      `/products/${pick([rice, tea, salt]).id}/adjust-cost`,
      { newCostPrice: between(0.1, 5, 4) },
    ],
    spend: async () => {
      const money = currency();
      return [
        'POST',
        '/expenses',
        {
          ...money,
          category: pick(['Rent', 'Personal']),
          amount: amountIn(money.currencyMode, between(0.1, 9)),
        },
      ];
    },
    changeExpense: async () => {
      const money = currency();
      return [
        'PUT',
        `/expenses/${anyOf('expenses')}`,
        { ...money, category: 'Rent', amount: amountIn(money.currencyMode, between(0.1, 9)) },
      ];
    },
    cancelExpense: async () => ['PUT', `/expenses/${anyOf('expenses')}/cancel`, {}],
    exchange: async () => {
      const [from, to] = [currency(), currency()];
      const dollars = between(1, 20);
      return [
        'POST',
        '/currency-exchanges',
        {
          ...{ fromCurrency: from.currencyMode, fromRate: from.currencyRate },
          ...{ toCurrency: to.currencyMode, toRate: to.currencyRate },
          fromAmount: amountIn(from.currencyMode, dollars),
          toAmount: amountIn(to.currencyMode, dollars * between(0.9, 1.1)),
        },
      ];
    },
    openShift: async () => ['POST', '/shifts/open', { ...currency(), startingCash: between(0, 100) }],
    closeShift: async () => ['POST', `/shifts/${anyOf('shifts')}/close`, { ...currency(), actualCash: 1 }],
    moveCapital: async () => {
      const money = currency();
      const what = pick([`${partner}/contributions`, `${partner}/withdrawals`, 'withdrawals/split']);
      return [
        'POST',
        `/accounting/shareholders/${what}`,
        { ...money, amount: amountIn(money.currencyMode, between(0.1, 40)), transactionDate: someDay() },
      ];
    },
    changeCapital: async () => {
      const money = currency();
      return [
        'PUT',
        `/accounting/shareholders/${anyCapital()}`,
        {
          ...{ ...money, amount: amountIn(money.currencyMode, between(0.1, 40)) },
          ...{ shareholderId: pick([partner, otherPartner]), transactionDate: someDay() },
        },
      ];
    },
    cancelCapital: async () => ['POST', `/accounting/shareholders/${anyCapital()}/cancel`, { reason: 'x' }],
    changeRate: async () => {
      const rate = Math.round(between(8000, 13_000));
      Object.assign(rates, { [base === 'USD' ? 'SYP' : 'USD']: rate });
      return ['PUT', '/exchange-rate-settings', { rate }];
    },
    changeOwnRate: async () => {
      rates.EUR = base === 'USD' ? between(1, 1.5) : between(9000, 15_000);
      return ['PUT', '/currencies/EUR/rate', { rate: rates.EUR }];
    },
  };
  const often = ['sell', 'sell', 'sell', 'sell', 'return', 'return', 'edit', 'edit', 'pay', 'pay'];

  const log: string[] = [];
  let closed: unknown;
  for (const kind of Object.keys(kinds)) if (!done.has(kind)) done.set(kind, 0);
  for (let event = 0; event < events; event++) {
    time += 1_200_000;
    if (event === Math.floor(events / 2)) {
      run(`INSERT INTO closed_years VALUES (2025, '2026', 0)`);
      closed = lastYear();
    }
    const kind = pick([...often, ...Object.keys(kinds)]);
    const [method, path, body] = await kinds[kind]!();
    const answer = await (chance(0.8) ? send : till)(method, path, body);
    log.push(
      `${method} ${path} ${JSON.stringify(body)}\n   ${answer.status} ${JSON.stringify(answer.body)?.slice(0, 400)}`,
    );
    if (answer.status === 200) done.set(kind, done.get(kind)! + 1);
    const problems = [
      ...shop.problems,
      ...findDifferences(),
      ...findUnexplainedBalances(),
      ...findUnsoundSales(),
      ...(answer.status >= 500 ? [answer.body] : []),
    ];
    if (closed) expect(lastYear()).toEqual(closed);
    expect(problems, `seed ${seed}, event ${event}:\n${log.slice(-6).join('\n')}`).toEqual([]);
  }
  expect(await findContradictions(send, clients), `seed ${seed}`).toEqual([]);
  for (const { id } of all<{ id: number }>('SELECT id FROM payments WHERE sale_id IS NOT NULL')) {
    await send('POST', `/payments/${id}/unlink`, {});
  }
  for (const { id } of all<{ id: number }>(
    `SELECT id FROM sales WHERE type = 'SALE' AND status = 'ACTIVE'`,
  )) {
    expect((await send('POST', `/sales/${id}/cancel`, {})).status).toBe(200);
  }
  expect([...findDifferences(), ...findUnexplainedBalances(), ...findTraces()], `seed ${seed}`).toEqual([]);
});

/** Figures that screens show beside each other, and that don't agree. */
async function findContradictions(send: Send, clients: readonly number[]): Promise<unknown[]> {
  const get = async (path: string) => (await send('GET', path)).body;
  const found: unknown[] = [];
  const compare = (what: string, a: number, b: number) => {
    if (Math.abs(a - b) > 1e-3 + Math.abs(a) * 1e-9) found.push([what, a, b]);
  };
  const cash = new Map<string, number>();
  const days = all<{ day: string }>('SELECT DISTINCT business_date AS day FROM postings');
  for (const { day } of days) {
    const drawer: CashDrawerRow[] = await get(`/dashboard/cash-drawer?date=${day}`);
    for (const { currencyMode, net } of drawer) cash.set(currencyMode, (cash.get(currencyMode) ?? 0) + net);
    const sold = value<number>(
      `SELECT coalesce(sum(iif(type = 'SALE', total, -total)), 0) FROM sales s
       WHERE (SELECT business_date FROM postings WHERE source_id = s.id AND source_type = s.type) = :day`,
      { day },
    )!;
    compare(`revenue of ${day}`, sold, resultOf(day, day).revenue);
  }
  for (const { currency, amount } of (await get('/dashboard/stats')).safeBalanceByCurrency)
    compare(`cash in ${currency}`, amount, cash.get(currency) ?? 0);
  for (const client of clients) {
    const { header, position, movements }: AccountStatement = await get(
      `/reports/client-statement/detailed?clientId=${client}&startDate=2000-01-01&endDate=2999-12-31`,
    );
    compare(
      `balance of client ${client}`,
      (await get(`/clients/${client}`)).balance,
      header.baseClosingBalance,
    );
    compare(`end of statement ${client}`, header.closingBalance, movements.at(-1)?.runningBalance ?? 0);
    compare(`position of client ${client}`, header.closingBalance, position.balance);
    if (!position.identityHolds) found.push(position);
  }
  const spent = all<{ shift: number; amount: number }>(
    `SELECT s.id AS shift, coalesce(-sum(value), 0) AS amount FROM shifts s
     LEFT JOIN postings p ON p.shift_id = s.id AND p.status = 'POSTED' AND p.reverses IS NULL
     LEFT JOIN cash_moves m ON m.posting_id = p.id AND drawer IN ('CASH_OUT', 'WITHDRAWAL') GROUP BY s.id`,
  );
  for (const { shift, amount } of spent)
    compare(`spent in shift ${shift}`, amount, (await get(`/shifts/${shift}/detail`)).totalExpensesAmount);
  const partners: Shareholder[] = await get('/accounting/shareholders');
  for (const { id, capitalBalance } of partners) {
    const statement: ShareholderStatement = await get(
      `/accounting/shareholders/${id}/statement?from=2000-01-01&to=2999-12-31`,
    );
    compare(`capital of partner ${id}`, capitalBalance, statement.closingBalance);
  }
  const capital = value<number>(`SELECT -sum(amount) FROM posting_lines WHERE account = '3150'`) ?? 0;
  compare('capital of all', capital, sum(partners.map(partner => partner.capitalBalance)));
  const { netProfit }: AvailableToWithdrawBreakdown = await get(
    '/accounting/shareholders/available-to-withdraw/breakdown',
  );
  const { revenue, cost, operating, wastage, gain, fx } = resultOf('2000-01-01', '2999-12-31');
  compare('profit of all time', netProfit, revenue - cost - operating - wastage + gain + fx);
  return found;
}

/** What a closed year holds, which nothing may change. */
const lastYear = () =>
  one(
    `SELECT count(*), sum(l.id), sum(abs(amount)) FROM postings p JOIN posting_lines l ON l.posting_id = p.id
     WHERE business_date < '2026'`,
  );

const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);

type Send = Awaited<ReturnType<typeof openTestShop>>['admin'];

/** What sales have left behind once all of them are cancelled: nothing on any shelf, nothing earned, nothing owed. */
const findTraces = () =>
  all(
    `SELECT 'goods ' || product_id AS what, sum(quantity) AS amount, sum(consigned) AS consigned FROM stock_moves
     WHERE sale_line_id IS NOT NULL GROUP BY product_id HAVING abs(sum(quantity)) + abs(sum(consigned)) > 1e-5
     UNION ALL
     SELECT what, sum(amount), 0 FROM
       (SELECT iif(account LIKE '4%', 'revenue', account) AS what, amount FROM posting_lines
        WHERE account IN ('4100', '4150', '4200', '2150', '5250', '5400'))
     GROUP BY what HAVING abs(sum(amount)) > 0.001 `,
  );

/** Sales whose parts don't add up: nobody can owe without a name, and nothing is settled twice. */
const findUnsoundSales = () =>
  all(
    `SELECT id, total, paid, returned, returned_debt, refunded FROM sales s
     WHERE abs(total - (SELECT coalesce(sum(charged), 0) FROM sale_lines WHERE sale_id = s.id)) > 1e-5
        OR returned > total + 1e-5
        OR (type = 'SALE' AND status = 'ACTIVE'
            AND (total - paid - returned_debt < -1e-5 OR (client_id IS NULL AND abs(total - paid) > 1e-5)))`,
  );

/** The same numbers at every run. */
function seededRandom(seed: number): () => number {
  let state = seed * 7919;
  return () => {
    state = (state * 1664525 + 1013904223) % 2 ** 32;
    return state / 2 ** 32;
  };
}
