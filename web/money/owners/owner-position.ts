import { round6 } from '../../../domain/money.ts';
import {
  type Shareholder,
  type ShareholderStatementKind,
  type ShareholderStatementRow,
  equityOf,
} from '../../../domain/records/shareholders.ts';

/** Where an owner stands with the business, in the base currency. */
export interface OwnerPosition {
  capitalIn: number;
  drawings: number;
  /** Profit that closed years or a decision gave him. */
  allocated: number;
  /** His share of the profit that isn't closed yet. */
  openProfit: number;
  otherEquity: number;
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
  owner: Pick<Shareholder, 'capitalBalance' | 'openProfit' | 'otherEquity'>,
  rows: readonly Pick<ShareholderStatementRow, 'type' | 'debit' | 'credit'>[],
): OwnerPosition {
  const raisedBy = (...kinds: readonly ShareholderStatementKind[]) =>
    rows
      .filter(row => kinds.includes(row.type))
      .reduce((sum, row) => round6(sum + (row.credit ?? 0) - (row.debit ?? 0)), 0);
  const capitalIn = raisedBy('SHAREHOLDER_CONTRIBUTION');
  const drawings = 0 - raisedBy('SHAREHOLDER_WITHDRAWAL');
  const allocated = raisedBy(...PROFIT);
  const { capitalBalance, openProfit = 0, otherEquity = 0 } = owner;
  return {
    capitalIn,
    drawings,
    allocated,
    openProfit,
    otherEquity,
    isExplained: Math.abs(capitalBalance - capitalIn - allocated + drawings) < 0.01,
    balance: equityOf(owner),
  };
}
