import { today } from '../../backend/core/clock.ts';
import { type Figure, time } from './measure.ts';

const yearAgo = `${Number(today().slice(0, 4)) - 1}${today().slice(4)}`;
const reads = [
  ['Profit and loss of a year', `profit-and-loss?from=${yearAgo}&to=${today()}`, 500],
  ['Balance sheet', 'balance-sheet', 500],
  ['Trial balance of all time', 'trial-balance', 500],
  ['Reconciliation', 'reconciliation', 500],
  ['Chart of accounts', 'chart-of-accounts', 500],
  ['Journal, the first page', 'journal-entries?size=25', 100],
  ['… the last', 'journal-entries?size=25&page=7900', 100],
  ['… of cash, the last', 'journal-entries?size=25&accountCode=1100&page=7800', 100],
  ['… of sales, the last', 'journal-entries?size=25&referenceType=SALE&page=7900', 100],
] as const;

export async function measureLedger(get: (path: string) => unknown): Promise<Figure[]> {
  const figures: Figure[] = [];
  for (const [what, path, most] of reads) {
    const value = await time(7, () => get(`/accounting/reports/${path}`));
    figures.push({ what, value, unit: 'ms', most });
  }
  return figures;
}
