import { type OpenFxExposure } from '../../../domain/records/party.ts';

/** An account statement as it is printed: worded, and split into the party's two columns. */
export interface StatementPrintModel {
  /** "SUPPLIER", or anything else for a client. */
  accountType: string;
  accountTypeLabel: string;
  accountName: string;
  rangeLabel?: string;
  startDate: string;
  endDate: string;
  currency: string;
  rows: StatementPrintRow[];
  totalDebits: number;
  totalCredits: number;
  /** Above 0 the client owes the shop, or the shop owes the supplier. */
  closingBalance: number;
  /** The balance's sign at the decimals of its currency. */
  closingSign?: -1 | 0 | 1;
  summary?: { prior: number; charges: number; returns: number; paid: number; adjustments: number } | null;
  openInvoices?: { label: string; remaining: number; ageDays: number }[];
  openFx?: OpenFxExposure[];
  /** Prints the goods of each document below it. */
  showItems: boolean;
}

export interface StatementPrintRow {
  date: string;
  time: string;
  referenceLabel: string;
  description: string;
  /** What stands against the party; 0 when `credit` isn't. */
  debit: number;
  /** What stands in its favour. */
  credit: number;
  runningBalance: number;
  /** As transacted, when that was in another currency than the statement's. */
  originalAmount?: number;
  currencyMode?: string;
  itemsPreview?: string[];
}
