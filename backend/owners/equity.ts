import { round6, sumOf } from '../../domain/money.ts';
import {
  type EquityFigures,
  type EquityStatement,
  type ShareholderDashboardSummary,
  equityOf,
} from '../../domain/records/shareholders.ts';
import { all } from '../core/db.ts';
import { listShareholders } from './shareholders.service.ts';

export const dashboardSummary = (): ShareholderDashboardSummary => ({
  partners: listShareholders().map(partner => ({
    shareholderId: partner.id,
    shareholderName: partner.name,
    active: partner.active,
    ownershipPercentage: partner.ownershipPercentage,
    capitalAccountBalance: partner.capitalBalance,
    equity: equityOf(partner),
  })),
});

export interface EquityPeriod {
  from: string;
  to: string;
}

type Row = EquityStatement['rows'][number] & { active: number; moved: number };

/** How each partner's capital came to what it is, both days included. Who left is told while there is something to tell. */
export function equityStatement({ from, to }: EquityPeriod): EquityStatement {
  const during = `business_date BETWEEN :from AND :to`;
  const sum = (condition: string) => `round(coalesce(sum(value) FILTER (WHERE ${condition}), 0), 6) + 0.0`;
  const rows = all<Row>(
    `SELECT s.id AS shareholderId, s.name AS shareholderName, s.active,
            count(*) FILTER (WHERE ${during}) AS moved,
            ${sum('business_date < :from')} AS openingBalance,
            ${sum(`${during} AND kind = 'CONTRIBUTION'`)} AS contributions,
            ${sum(`${during} AND kind IN ('PROFIT_SHARE', 'LOSS_SHARE')`)} AS profitShare,
            ${sum(`${during} AND kind IN ('WITHDRAWAL', 'GOODS_WITHDRAWAL')`)} AS withdrawals,
            ${sum(`${during} AND kind = 'RETAINED_EARNINGS_ALLOCATION'`)} AS retainedEarningsAllocation
     FROM shareholders s LEFT JOIN owner_moves m ON m.shareholder_id = s.id LEFT JOIN postings p ON p.id = m.posting_id
     GROUP BY s.id ORDER BY s.id`,
    { from, to },
  );
  const told = rows
    .filter(({ active, moved, openingBalance }) => active || moved || openingBalance)
    .map(({ active: _active, moved: _moved, ...row }) => ({
      ...row,
      withdrawals: -row.withdrawals + 0,
      closingBalance: round6(
        row.openingBalance +
          row.contributions +
          row.profitShare +
          row.withdrawals +
          row.retainedEarningsAllocation,
      ),
    }));
  return { rows: told, total: totalOf(told) };
}

const FIGURES = [
  'openingBalance',
  'contributions',
  'profitShare',
  'withdrawals',
  'retainedEarningsAllocation',
  'closingBalance',
] as const satisfies (keyof EquityFigures)[];

const totalOf = (rows: readonly EquityFigures[]): EquityFigures =>
  Object.fromEntries(
    FIGURES.map(figure => [figure, sumOf(rows, row => row[figure])]),
  ) as unknown as EquityFigures;
