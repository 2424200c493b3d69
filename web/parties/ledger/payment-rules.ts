import { rateFor, round, round6, roundIn, signIn } from '../../../domain/money.ts';
import { type Account, fromBase, ownBalance, signOf, toBase } from './account.ts';
import { type LedgerLinkedDocument, type OpenInvoice, inCurrency, sharedRate } from './documents.ts';

/** What a payment can go to. */
export interface Payable {
  account: Account;
  /** The one document that is paid; without it the money is on account. */
  document: LedgerLinkedDocument | null;
  invoices: readonly OpenInvoice[];
}

/** What fills the amount in: the document, all open invoices at their own rates, the balance, or half of what is due. */
export type Fill = 'document' | 'invoices' | 'balance' | 'half';

export interface Entry {
  /** In the account's currency. */
  amount: number | null;
  /** The rate of the invoices, where it takes the place of today's. */
  invoiceRate: number | null;
}

const SMALLEST_PART = 0.005;

const shown = ({ shop, currency }: Account, amount: number): number => roundIn(shop, amount, currency);

/** What is left of the document, in the account's currency. */
export const documentDue = ({ account: { shop, currency }, document }: Payable): number =>
  document ? inCurrency(shop, document, document.remaining, currency) : 0;

export const balanceDue = ({ account }: Payable): number => Math.abs(ownBalance(account));

/** What the payment is meant to reach. */
export const due = (payable: Payable): number => documentDue(payable) || balanceDue(payable);

export function filled(fill: Fill, payable: Payable): Entry {
  const { account, invoices } = payable;
  const { shop, currency } = account;
  const amounts: Record<Fill, () => number> = {
    document: () => documentDue(payable),
    invoices: () =>
      invoices.reduce((sum, invoice) => sum + inCurrency(shop, invoice, invoice.remaining, currency), 0),
    balance: () => balanceDue(payable),
    half: () => due(payable) / 2,
  };
  return {
    amount: round(amounts[fill](), 2) || null,
    invoiceRate: fill === 'invoices' ? sharedRate(shop, invoices, currency) : null,
  };
}

/** The payment in the base currency. */
export const worth = ({ account: { shop, currency } }: Payable, { amount, invoiceRate }: Entry): number =>
  toBase(shop, amount ?? 0, currency, invoiceRate ?? undefined);

/** What a payment of this amount does. */
export interface Outcome {
  exceedsDue: boolean;
  /** It is what the invoices need at their own rate; today's rate alone makes it differ from the balance. */
  isRateGap: boolean;
  clearsBalance: boolean;
  clearsDocument: boolean;
  /** The document is paid in full, and this much more or less (below 0) was owed on it in the base currency. */
  documentGap: number | null;
  /** The balance is paid in full, and this is left of it in the base currency. */
  residual: number | null;
}

export function outcomeOf(payable: Payable, entry: Entry): Outcome {
  const { account, document } = payable;
  const { shop, party } = account;
  const amount = shown(account, entry.amount ?? 0);
  const isPaid = amount > 0;
  const clearsBalance = isPaid && amount === shown(account, balanceDue(payable));
  const clearsDocument = isPaid && amount === shown(account, documentDue(payable));
  const gap = document && clearsDocument ? round6(document.remaining - worth(payable, entry)) : 0;
  const residual = clearsBalance && !party.balanceMixed ? round6(party.balance - worth(payable, entry)) : 0;
  return {
    exceedsDue: amount > shown(account, due(payable)),
    isRateGap:
      entry.invoiceRate !== null && Math.abs(amount - shown(account, balanceDue(payable))) > SMALLEST_PART,
    clearsBalance,
    clearsDocument,
    documentGap: Math.abs(gap) > SMALLEST_PART ? gap : null,
    residual: signIn(shop, residual, shop.base) ? residual : null,
  };
}

export interface Allocation {
  parts: { id: number; amount: number; isFull: boolean }[];
  /** In the base currency: what becomes a credit. */
  excess: number;
}

/** Which open invoices a payment on account will settle, the oldest first. The backend decides; this only shows it. */
export function allocationOf(payable: Payable, entry: Entry): Allocation | null {
  const { account, document, invoices } = payable;
  const { shop, currency } = account;
  let rest = worth(payable, entry);
  if (document || !invoices.length || rest <= SMALLEST_PART) return null;
  const parts: Allocation['parts'] = [];
  for (const invoice of invoices.toReversed()) {
    const part = Math.min(rest, invoice.remaining);
    if (part <= SMALLEST_PART) continue;
    parts.push({
      id: invoice.id,
      amount:
        entry.invoiceRate === null
          ? fromBase(shop, part, currency)
          : inCurrency(shop, invoice, part, currency),
      isFull: part >= invoice.remaining - SMALLEST_PART,
    });
    rest = round6(rest - part);
  }
  return { parts, excess: rest > SMALLEST_PART ? rest : 0 };
}

/** Marks in front of the user's note what was paid, and at which rate if it isn't today's. */
export function notesOf(payable: Payable, { invoiceRate }: Entry, note: string): string | undefined {
  const { shop, currency } = payable.account;
  const today = rateFor(shop, currency);
  const marks = [
    payable.document && `[Sale #${payable.document.id}]`,
    invoiceRate !== null &&
      Math.abs(invoiceRate - today) > 0.0001 &&
      `[Priced at invoice rate ${round(invoiceRate, 2)}, live rate ${round(today, 2)}]`,
    note.trim(),
  ];
  return marks.filter(Boolean).join(' ') || undefined;
}

/** Nothing is owed, so that a payment becomes a credit. */
export const isAdvance = ({ account }: Payable): boolean => signOf(account) !== 1;
