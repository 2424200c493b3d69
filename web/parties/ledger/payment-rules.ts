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

/** What fills the amount in: the document, all open invoices, the balance, or half of what is due. */
export type Fill = 'document' | 'invoices' | 'balance' | 'half';

const SMALLEST_PART = 0.005;

const shown = ({ shop, currency }: Account, amount: number): number => roundIn(shop, amount, currency);

/** What is left of the document, in the account's currency. */
export const documentDue = ({ account: { shop, currency }, document }: Payable): number =>
  document ? inCurrency(shop, document, document.remaining, currency) : 0;

const invoicesDue = ({ account: { shop, currency }, invoices }: Payable): number =>
  invoices.reduce((sum, invoice) => sum + inCurrency(shop, invoice, invoice.remaining, currency), 0);

export const balanceDue = ({ account }: Payable): number => Math.abs(ownBalance(account));

/** What the payment is meant to reach. */
export const due = (payable: Payable): number => documentDue(payable) || balanceDue(payable);

export function filled(fill: Fill, payable: Payable): number | null {
  const amounts: Record<Fill, () => number> = {
    document: () => documentDue(payable),
    invoices: () => invoicesDue(payable),
    balance: () => balanceDue(payable),
    half: () => due(payable) / 2,
  };
  return round(amounts[fill](), 2) || null;
}

/**
 * Dollars that pay invoices in dollars count at the rate of those: of 100, 30 paid leave 70 to pay, whatever the rate is
 * today. None where that can't be said: for other currencies, invoices of several rates, and what exceeds them.
 */
export function invoiceRate(payable: Payable, amount: number | null): number | null {
  const { account, document, invoices } = payable;
  const isWithin =
    shown(account, amount ?? 0) <= shown(account, document ? documentDue(payable) : invoicesDue(payable));
  return isWithin ? sharedRate(account.shop, document ? [document] : invoices, account.currency) : null;
}

/** The payment in the base currency. */
export const worth = (payable: Payable, amount: number | null): number =>
  toBase(
    payable.account.shop,
    amount ?? 0,
    payable.account.currency,
    invoiceRate(payable, amount) ?? undefined,
  );

/** What a payment of this amount does. */
export interface Outcome {
  exceedsDue: boolean;
  /** It pays all open invoices and no more. */
  clearsInvoices: boolean;
  clearsBalance: boolean;
  clearsDocument: boolean;
  /** The document is paid in full, and this much more or less (below 0) was owed on it in the base currency. */
  documentGap: number | null;
  /** The balance is paid in full, and this is left of it in the base currency. */
  residual: number | null;
}

export function outcomeOf(payable: Payable, paid: number | null): Outcome {
  const { account, document } = payable;
  const { shop, party } = account;
  const amount = shown(account, paid ?? 0);
  const isPaid = amount > 0;
  const clearsBalance = isPaid && amount === shown(account, balanceDue(payable));
  const clearsDocument = isPaid && amount === shown(account, documentDue(payable));
  const gap = document && clearsDocument ? round6(document.remaining - worth(payable, paid)) : 0;
  const residual = clearsBalance && !party.balanceMixed ? round6(party.balance - worth(payable, paid)) : 0;
  return {
    exceedsDue: amount > shown(account, due(payable)),
    clearsInvoices: !document && isPaid && amount === shown(account, invoicesDue(payable)),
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
export function allocationOf(payable: Payable, paid: number | null): Allocation | null {
  const { account, document, invoices } = payable;
  const { shop, currency } = account;
  let rest = worth(payable, paid);
  if (document || !invoices.length || rest <= SMALLEST_PART) return null;
  const parts: Allocation['parts'] = [];
  for (const invoice of invoices.toReversed()) {
    const part = Math.min(rest, invoice.remaining);
    if (part <= SMALLEST_PART) continue;
    parts.push({
      id: invoice.id,
      amount:
        invoiceRate(payable, paid) === null
          ? fromBase(shop, part, currency)
          : inCurrency(shop, invoice, part, currency),
      isFull: part >= invoice.remaining - SMALLEST_PART,
    });
    rest = round6(rest - part);
  }
  return { parts, excess: rest > SMALLEST_PART ? rest : 0 };
}

/** Marks in front of the user's note what was paid, and at which rate if it isn't today's. */
export function notesOf(payable: Payable, amount: number | null, note: string): string | undefined {
  const { shop, currency } = payable.account;
  const today = rateFor(shop, currency);
  const rate = invoiceRate(payable, amount) ?? today;
  const marks = [
    payable.document && `[Sale #${payable.document.id}]`,
    Math.abs(rate - today) > 0.0001 &&
      `[Priced at invoice rate ${round(rate, 2)}, live rate ${round(today, 2)}]`,
    note.trim(),
  ];
  return marks.filter(Boolean).join(' ') || undefined;
}

/** Nothing is owed, so that a payment becomes a credit. */
export const isAdvance = ({ account }: Payable): boolean => signOf(account) !== 1;
