import { round6 } from '../../../domain/money.ts';
import type {
  ShareholderStatementKind,
  ShareholderStatementRow,
} from '../../../domain/records/shareholders.ts';

/** Where an owner stands with the business, in the base currency. */
export interface OwnerPosition {
  capitalIn: number;
  drawings: number;
  /** Profit that closed years or a decision gave him. */
  allocated: number;
  /** His share of all profit up to now; null where it can't be told, as among several partners. */
  liveProfit: number | null;
  /** What he put in and earned, less what he took. */
  currentAccount: number;
  /** Whether there is anything on his account. */
  hasMoved: boolean;
  /** Whether the movements explain the stored balance. */
  isExplained: boolean;
  /** Above 0 the business holds it for him, below 0 he owes it. */
  balance: number;
}

const PROFIT: readonly ShareholderStatementKind[] = [
  'SHAREHOLDER_RETAINED_EARNINGS_ALLOCATION',
  'SHAREHOLDER_PROFIT_SHARE',
  'SHAREHOLDER_LOSS_SHARE',
];

export function ownerPosition(
  capitalBalance: number,
  rows: readonly Pick<ShareholderStatementRow, 'type' | 'debit' | 'credit'>[],
  liveProfit: number | null,
): OwnerPosition {
  const raisedBy = (...kinds: readonly ShareholderStatementKind[]) =>
    rows
      .filter(row => kinds.includes(row.type))
      .reduce((sum, row) => round6(sum + (row.credit ?? 0) - (row.debit ?? 0)), 0);
  const capitalIn = raisedBy('SHAREHOLDER_CONTRIBUTION');
  const drawings = 0 - raisedBy('SHAREHOLDER_WITHDRAWAL');
  const allocated = raisedBy(...PROFIT);
  const booked = round6(capitalIn + allocated - drawings);
  const currentAccount = liveProfit === null ? booked : round6(capitalIn + liveProfit - drawings);
  const isExplained = Math.abs(capitalBalance - booked) < 0.01;
  return {
    ...{ capitalIn, drawings, allocated, liveProfit, currentAccount, isExplained },
    hasMoved: rows.length > 0,
    balance: isExplained ? currentAccount : capitalBalance,
  };
}
