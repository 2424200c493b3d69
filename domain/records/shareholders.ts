import { type SentRate, round6 } from '../money.ts';

/** An owner of the shop. Without a unit, amounts are in the base currency. */
export interface Shareholder {
  id: number;
  name: string;
  /** False once he has left; what he had stays on record. */
  active: boolean;
  /** Only administrators are told, as of all that follows. */
  ownershipPercentage: number;
  /** Above 0 the business holds it for him, below 0 he owes it. */
  capitalBalance: number;
  /** His share of the profit that no closed year has handed out yet, by what he owned when it was made. */
  openProfit?: number;
  /** The same of opening balances and all else that the shop has and nobody in particular. */
  otherEquity?: number;
  /** The two without today, which is already the others' if he leaves. */
  untilToday?: { openProfit: number; otherEquity: number };
  /** The balance in the currency that it was built in, where that was a single one. */
  nativeCapitalBalanceAmount?: number;
  nativeCapitalBalanceCurrency?: string;
  capitalBalanceMixed?: boolean;
}

/** All that is his at the business; the partners have its whole equity together. */
export const equityOf = ({
  capitalBalance,
  openProfit = 0,
  otherEquity = 0,
}: Pick<Shareholder, 'capitalBalance' | 'openProfit' | 'otherEquity'>): number =>
  round6(capitalBalance + openProfit + otherEquity);

/** A partner as the roster is saved; without an id he is new. */
export interface RosterEntry {
  id: number | null;
  name: string;
  ownershipPercentage: number | null;
  active: boolean;
}

/** Who owns what, in short: tells whether anybody changed it since the partners were read. */
export const ownersOf = (partners: readonly Shareholder[]): string =>
  partners
    .filter(({ active }) => active)
    .map(({ id, ownershipPercentage }) => `${id}:${ownershipPercentage}`)
    .toSorted()
    .join();

/** What a partner owned over a time; `validTo` is null for what holds now. */
export interface OwnershipPeriod {
  ownershipPercentage: number;
  validFrom: string;
  validTo: string | null;
}

export interface CapitalTransactionRequest extends SentRate {
  amount: number;
  currencyMode: string;
  currencyRate: number;
  notes?: string;
  /** A day before today; without it the money moves now. */
  transactionDate?: string;
}

export interface ShareholderTransactionEdit extends CapitalTransactionRequest {
  /** Another partner than before takes the movement over. */
  shareholderId: number;
}

export type ShareholderTransactionType = 'CONTRIBUTION' | 'WITHDRAWAL';

/** Cash that an owner put in or took out. */
export interface ShareholderTransaction {
  id: number;
  shareholderId: number;
  type: ShareholderTransactionType;
  status: 'ACTIVE' | 'CANCELLED';
  totalAmount: number;
  baseAmount: number;
  currencyMode: string;
  notes: string | null;
  transactionDate: string;
  createdAt: string;
  cancelReason?: string;
  cancelledAt?: string;
}

/** What the owners may take of the profit, for the whole business and all time. */
export interface AvailableToWithdrawBreakdown {
  netProfit: number;
  shareholderWithdrawals: number;
  legacyPersonalWithdrawals: number;
  goodsWithdrawals: number;
  available: number;
}

export type ShareholderStatementKind =
  | 'SHAREHOLDER_CONTRIBUTION'
  | 'SHAREHOLDER_WITHDRAWAL'
  | 'SHAREHOLDER_RETAINED_EARNINGS_ALLOCATION'
  | 'SHAREHOLDER_PROFIT_SHARE'
  | 'SHAREHOLDER_LOSS_SHARE';

/** A partner's capital account over a period: credits raise what the business holds for him. */
export interface ShareholderStatement {
  openingBalance: number;
  transactions: ShareholderStatementRow[];
  totalDebits: number;
  totalCredits: number;
  closingBalance: number;
}

export interface ShareholderStatementRow {
  date: string;
  type: ShareholderStatementKind;
  referenceLabel: string;
  description: string | null;
  debit: number;
  credit: number;
  runningBalance: number;
}

export interface ShareholderDashboardSummary {
  partners: {
    shareholderId: number;
    shareholderName: string;
    ownershipPercentage: number;
    active: boolean;
    capitalAccountBalance: number;
    /** His capital with his share of what is in nobody's yet, as `equityOf` says. */
    equity: number;
  }[];
}

/** How all that is a partner's at the business, or everybody's, came to what it is at the end of a period. */
export interface EquityFigures {
  /** With what the shop had before its books began, where that is entered in the period. */
  openingBalance: number;
  contributions: number;
  /** Of closed years and open ones; below 0 for a loss. */
  profitShare: number;
  withdrawals: number;
  retainedEarningsAllocation: number;
  closingBalance: number;
}

export interface EquityStatement {
  rows: (EquityFigures & { shareholderId: number; shareholderName: string })[];
  total: EquityFigures;
}
