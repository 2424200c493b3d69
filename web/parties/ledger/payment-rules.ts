import { rateBetween, rateFor, round, round6, roundIn, signIn, sumOf } from '../../../domain/money.ts';
import { type Account, fromBase, isInOwn, ownBalance, signOf, toBase } from './account.ts';
import { type LedgerLinkedDocument, type OpenInvoice, currencyOf, inCurrency } from './documents.ts';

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

/** A part of a payment, and what it takes off the balance in the base currency. */
interface Share {
  /** None where it pays no invoice. */
  invoice: LedgerLinkedDocument | null;
  amount: number;
  base: number;
}

/**
 * What the money is for: the document that is paid, then the oldest invoice first. Dollars that are owed are paid at the
 * rate at which they came to be owed: of 100, 30 paid leave 70 to pay, whatever the rate is today. All else counts at
 * today's.
 */
function sharesOf(payable: Payable, paid: number | null): Share[] {
  const { account, document, invoices } = payable;
  const { shop, currency } = account;
  const shares: Share[] = [];
  let rest = paid ?? 0;
  const pay = (invoice: LedgerLinkedDocument | null, due: number, owed: number) => {
    const amount = Math.min(rest, due);
    if (!(amount > 0)) return;
    shares.push({ invoice, amount, base: owed * (amount / due) });
    rest -= amount;
  };
  const others = invoices.filter(({ id }) => id !== document?.id).toReversed();
  for (const invoice of document ? [document, ...others] : others)
    pay(invoice, inCurrency(shop, invoice, invoice.remaining, currency), invoice.remaining);
  const older = owedWithoutInvoice(payable);
  pay(null, older.due, older.owed);
  return rest > 0 ? [...shares, { invoice: null, amount: rest, base: toBase(shop, rest, currency) }] : shares;
}

/** A debt from before, for example, if all that is owed is in the account's currency. */
function owedWithoutInvoice(payable: Payable): { due: number; owed: number } {
  const { account, invoices } = payable;
  const { shop, party, currency } = account;
  const isOwn = !party.balanceMixed && party.nativeBalanceCurrency === currency && currency !== shop.base;
  const due = ownBalance(account) - invoicesDue(payable);
  const owed = party.balance - invoices.reduce((sum, { remaining }) => sum + remaining, 0);
  const isOwed = due > SMALLEST_PART && owed > 0;
  return isOwn && isOwed && invoices.every(invoice => currencyOf(shop, invoice) === currency)
    ? { due, owed }
    : { due: 0, owed: 0 };
}

/** The payment in the base currency. */
export const worth = (payable: Payable, amount: number | null): number =>
  sumOf(sharesOf(payable, amount), ({ base }) => base);

/** The one rate that says what the whole payment is worth. */
export function paymentRate(payable: Payable, amount: number | null): number {
  const { shop, currency } = payable.account;
  const today = rateFor(shop, currency);
  const base = worth(payable, amount);
  if (currency === shop.base || !amount || !base) return today;
  // A difference in the sixth decimal comes from rounding, not from another rate.
  if (Math.abs(base - toBase(shop, amount, currency)) < 2e-6) return today;
  return Number(rateBetween(shop, currency, amount, base).toPrecision(15));
}

/** What a payment of this amount does. */
export interface Outcome {
  exceedsDue: boolean;
  /** More than the document takes, but no more than is owed. */
  paysOthers: boolean;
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
  const exceedsDue = amount > shown(account, Math.max(documentDue(payable), balanceDue(payable)));
  const clearsBalance = isPaid && amount === shown(account, balanceDue(payable));
  const clearsDocument = isPaid && amount === shown(account, documentDue(payable));
  const gap = document && clearsDocument ? round6(document.remaining - worth(payable, paid)) : 0;
  const left = clearsBalance ? round6(party.balance - worth(payable, paid)) : 0;
  // What several currencies leave is only theirs as far as the amount paid was rounded.
  const residual =
    party.balanceMixed && Math.abs(left) > toBase(shop, SMALLEST_PART, account.currency) ? 0 : left;
  return {
    exceedsDue,
    paysOthers: isPaid && !!document && !exceedsDue && amount > shown(account, documentDue(payable)),
    clearsInvoices: !document && isPaid && amount === shown(account, invoicesDue(payable)),
    clearsBalance,
    clearsDocument,
    documentGap: Math.abs(gap) > SMALLEST_PART ? gap : null,
    residual: signIn(shop, residual, shop.base) ? residual : null,
  };
}

/** What stays owed, as it is shown: below 0 it is a credit. */
export function balanceAfter({ account, ...payable }: Payable, paid: number | null): number {
  const { shop, party, currency } = account;
  const rest = party.balance - worth({ account, ...payable }, paid);
  return (
    shown(account, isInOwn(account) ? ownBalance(account) - (paid ?? 0) : fromBase(shop, rest, currency)) + 0
  );
}

export interface Allocation {
  parts: { id: number; amount: number; isFull: boolean }[];
  /** In the base currency: what becomes a credit. */
  excess: number;
}

/** Which open invoices a payment on account will settle, the oldest first. The backend decides; this only shows it. */
export function allocationOf(payable: Payable, paid: number | null): Allocation | null {
  const { account, document, invoices } = payable;
  const whole = worth(payable, paid);
  if (document || !invoices.length || whole <= SMALLEST_PART) return null;
  const shares = sharesOf(payable, paid);
  const onAccount = shares.reduce((sum, { invoice, base }) => sum + (invoice ? 0 : base), 0);
  // It may pay a debt from before.
  const excess = Math.min(onAccount, whole - account.party.balance);
  // If it pays the whole balance, a rest below the smallest coin is settled, too.
  const isCleared = outcomeOf(payable, paid).clearsBalance;
  return {
    parts: shares.flatMap(({ invoice, amount, base }) =>
      invoice && base > SMALLEST_PART
        ? [{ id: invoice.id, amount, isFull: isCleared || base >= invoice.remaining - SMALLEST_PART }]
        : [],
    ),
    excess: !isCleared && excess > SMALLEST_PART ? round6(excess) : 0,
  };
}

/** Marks in front of the user's note what was paid, and at which rate if it isn't today's. */
export function notesOf(payable: Payable, amount: number | null, note: string): string | undefined {
  const { shop, currency } = payable.account;
  const today = rateFor(shop, currency);
  const rate = paymentRate(payable, amount);
  const marks = [
    payable.document && `[Sale #${payable.document.id}]`,
    Math.abs(rate - today) > 0.0001 &&
      `[Priced at invoice rate ${round(rate, 2)}, live rate ${round(today, 2)}]`,
    note.trim(),
  ];
  return marks.filter(Boolean).join(' ') || undefined;
}

/** Nothing is owed, so that a payment becomes a credit. */
export const isAdvance = ({ account, document, invoices }: Payable): boolean =>
  signOf(account) !== 1 && !document?.remaining && !invoices.length;
