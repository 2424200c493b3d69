import { isZeroIn } from '../../domain/money.ts';
import type { Worker, WorkerStatement, WorkerSummaryRow } from '../../domain/records/worker.ts';
import { value } from '../core/db.ts';
import { shopCurrencies } from '../core/rates.ts';
import type { Events, RandomShop } from './shop.ts';

export function workersEvents({ pick, chance, between, currency, amountIn, anyOf, now }: RandomShop): Events {
  const rates = () => ({ serviceRate: between(0, 100), goodsRate: pick([0, 5, 12.5]) });
  const worker = () => anyOf('workers') || 1;
  return {
    hire: async () => ['POST', '/workers', { name: `W${now()}`, ...rates(), userId: null, active: true }],
    changeRates: async () => [
      'PUT',
      `/workers/${worker()}`,
      { name: `V${now()}`, ...rates(), userId: null, active: chance(0.9) },
    ],
    creditLine: async () => [
      'PUT',
      `/workers/sale-lines/${anyOf('sale_lines') || 1}/worker`,
      { workerId: pick([worker(), worker(), null]) },
    ],
    payWorker: async () => {
      const money = currency();
      return [
        'POST',
        `/workers/${worker()}/payments`,
        { ...money, amount: amountIn(money.currencyMode, between(0.1, 30)) },
      ];
    },
  };
}

/**
 * Each period has to begin with what a worker was owed before it, and the last one has to end with today's debt.
 * Statements show less than the smallest coin as 0.
 */
export async function compareWorkers(
  get: (path: string) => Promise<unknown>,
  compare: (what: string, a: number, b: number) => void,
): Promise<void> {
  const periods = [
    'from=2000-01-01&to=2025-12-31',
    'from=2026-01-01&to=2026-01-03',
    'from=2026-01-04&to=2999-12-31',
  ];
  const all = 'from=2000-01-01&to=2999-12-31';
  const shop = shopCurrencies();
  const shown = (owed: number) => (isZeroIn(shop, owed, shop.base) ? 0 : owed);
  const summary = (await get(`/workers/summary?${all}`)) as WorkerSummaryRow[];
  for (const { id } of (await get('/workers')) as Worker[]) {
    let owed = 0;
    for (const period of periods) {
      const statement = (await get(`/workers/${id}/statement?${period}`)) as WorkerStatement;
      compare(`worker ${id} at first, ${period}`, shown(owed), statement.openingBalance);
      owed += statement.earned - statement.paid;
      compare(`worker ${id}, ${period}`, shown(owed), statement.closingBalance);
    }
    const row = summary.find(({ workerId }) => workerId === id)!;
    compare(`owed to worker ${id}`, row.earned - row.paid, owed);
  }
  const paid = value<number>(
    `SELECT coalesce(sum(base_amount), 0) FROM expenses WHERE category = 'WorkerPay' AND status = 'ACTIVE'`,
  )!;
  compare(
    'paid to workers',
    paid,
    summary.reduce((sum, row) => sum + row.paid, 0),
  );
}
