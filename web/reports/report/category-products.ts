import { type CategoryProductRow, type CategoryRevenueRow } from '../../../domain/records/report.ts';

export type CategorySortKey = 'revenue' | 'qty' | 'profit' | 'margin';

/** The profit in percent of the revenue. */
export const marginOf = ({ profit, revenue }: Pick<CategoryProductRow, 'profit' | 'revenue'>): number =>
  revenue > 0 ? ((profit ?? 0) / revenue) * 100 : 0;

/** What a product brought in percent of its category, from 0 to 100. */
export function shareOf({ revenue }: CategoryProductRow, category: CategoryRevenueRow): number {
  if (!(category.revenue > 0)) return 0;
  return Math.min(100, Math.max(0, (revenue / category.revenue) * 100));
}

const measures: Record<CategorySortKey, (row: CategoryProductRow) => number> = {
  revenue: row => row.revenue,
  qty: row => row.quantitySold,
  profit: row => row.profit ?? 0,
  margin: marginOf,
};

/** The largest first; equal ones stay in their order. */
export const sorted = (rows: readonly CategoryProductRow[], key: CategorySortKey): CategoryProductRow[] =>
  rows.toSorted((a, b) => measures[key](b) - measures[key](a));

export const totalsOf = (rows: readonly CategoryProductRow[]) => {
  const sum = (measure: (row: CategoryProductRow) => number) =>
    rows.reduce((total, row) => total + measure(row), 0);
  const [revenue, profit] = [sum(measures.revenue), sum(measures.profit)];
  return { revenue, profit, units: sum(measures.qty), margin: marginOf({ revenue, profit }) };
};
