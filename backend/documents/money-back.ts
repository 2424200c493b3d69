import { type ShopCurrencies, round6 } from '../../domain/money.ts';
import { nativePart } from './parts.ts';

/** How a document was settled, and what of it went back so far. Amounts are in the base currency unless native. */
export interface SettledDocument {
  currency: string;
  total: number;
  totalNative: number;
  remaining: number;
  /** Cash that changed hands with the document. */
  counter: number;
  /** Payments made for it since. */
  linked: number;
  credit: number;
  writtenOff: number;
  fxSettled: number;
  returned: number;
  returnedDebt: number;
  refunded: number;
  /** The part of the write-offs that earlier returns took back. */
  writtenOffReturned: number;
}

/** Where the value of goods that go back comes from. */
interface Shares {
  /** Off what was still owed for the document. */
  debt: number;
  cash: number;
  /** Off the party's balance: the debt, and credit that had been used. */
  party: number;
  writtenOff: number;
  fxSettled: number;
}

export interface MoneyBack extends Shares {
  value: number;
  valueNative: number;
  cashNative: number;
  partyNative: number;
}

/** Settles goods that go back: some of them with a return, or with `cancelled` all that are left. */
export function moneyBack(
  shop: ShopCurrencies,
  document: SettledDocument,
  value: number,
  cancelled: boolean,
): MoneyBack {
  const shares = cancelled ? ofCancellation(document, value) : ofReturn(document, value);
  return {
    ...shares,
    value,
    valueNative: nativePart(shop, document, value, document.returned),
    cashNative: nativePart(shop, document, shares.cash, document.refunded),
    partyNative: nativePart(shop, document, shares.party, settledOtherwise(document).partyBefore),
  };
}

/** What settled a document without money, and hasn't gone back with earlier returns. */
function settledOtherwise(document: SettledDocument) {
  const used = Math.max(0, document.credit);
  const { returned, returnedDebt, refunded, writtenOffReturned } = document;
  const earlier = round6(returned - returnedDebt - refunded - writtenOffReturned);
  const credit = Math.min(earlier, used);
  return {
    credit: round6(used - credit),
    writtenOff: round6(document.writtenOff - writtenOffReturned),
    fxSettled: round6(document.fxSettled - (earlier - credit)),
    partyBefore: round6(returnedDebt + credit),
  };
}

/**
 * First off what is still owed for the goods, then back in cash as far as money was paid, then to the party's account as
 * far as credit was used. The rest was written off and never paid.
 */
function ofReturn(document: SettledDocument, value: number): Shares {
  const left = settledOtherwise(document);
  let rest = value;
  const take = (limit: number) => {
    const part = Math.min(rest, Math.max(0, round6(limit)));
    rest = round6(rest - part);
    return part;
  };
  // More may be open than is out: a payment that a refund was paid from can be unlinked later.
  const owed = document.total - document.returned - left.writtenOff - left.fxSettled;
  const debt = take(Math.min(document.remaining, owed));
  const cash = take(document.counter + document.linked - document.refunded);
  const credit = take(left.credit);
  return { debt, cash, party: round6(debt + credit), writtenOff: take(left.writtenOff), fxSettled: rest };
}

/** A cancelled document was never written off either; whatever isn't paid back in cash goes to the party's account. */
function ofCancellation(document: SettledDocument, value: number): Shares {
  const { writtenOff, fxSettled } = settledOtherwise(document);
  const cash = Math.min(value, Math.max(0, round6(document.counter - document.refunded)));
  const party = round6(value - cash - writtenOff - fxSettled);
  return { debt: 0, cash, party, writtenOff, fxSettled };
}
