import { type ShopCurrencies, round6 } from '../../domain/money.ts';
import { insert, one, run } from '../core/db.ts';
import { refuseForeign } from '../core/rates.ts';
import { ACCOUNTS } from './accounts.ts';
import { booked } from './amounts.ts';
import { type Holding, bookValue } from './book-value.ts';
import type { Line } from './lines.ts';

/** The column of the cash drawer that a movement shows in. */
export type Drawer =
  | 'COLLECTED'
  | 'REFUNDED'
  | 'PAYMENT_IN'
  | 'PAYMENT_OUT'
  | 'EXCHANGE'
  | 'CLIENT_REFUND'
  | 'SUPPLIER_REFUND'
  | 'DEPOSIT'
  | 'WITHDRAWAL'
  | 'CASH_OUT'
  | 'PURCHASE';

export interface CashMove {
  currency: string;
  drawer: Drawer;
  /** In the currency itself; what leaves is negative. */
  amount: number;
  /** What the rest of the posting counts it as, in the base currency. */
  value: number;
  /**
   * The part of it that was in the books before, and what it changes the box's value by: an undo takes out what came in,
   * whatever the box is worth by now.
   */
  known?: Holding;
}

/** Moves cash and answers the lines that follow: the box at its book value, and what the exchange rate made or lost. */
export function moveCash(posting: number, given: CashMove, shop: ShopCurrencies): Line[] {
  const move = { ...given, amount: booked(given.amount), value: booked(given.value) };
  refuseForeign(shop, move.currency);
  const isBase = move.currency === shop.base;
  const box = heldCash(move.currency);
  const bookChange = isBase ? move.amount : changeOfValue(box, move);
  run(
    `INSERT INTO cash_boxes (currency, amount, value) VALUES (:currency, :amount, :value)
     ON CONFLICT (currency) DO UPDATE SET amount = excluded.amount, value = excluded.value`,
    {
      currency: move.currency,
      amount: round6(box.amount + move.amount),
      value: round6(box.value + bookChange),
    },
  );
  insert(
    `INSERT INTO cash_moves (posting_id, currency, drawer, amount_native, value, book_value)
     VALUES (:posting, :currency, :drawer, :amount, :value, :bookChange)`,
    {
      posting,
      currency: move.currency,
      drawer: move.drawer,
      amount: move.amount,
      value: move.value,
      bookChange,
    },
  );
  return [
    { account: ACCOUNTS.cash, value: bookChange, textParam: move.currency },
    { account: isBase ? ACCOUNTS.differences : ACCOUNTS.realizedFx, value: move.value - bookChange },
  ];
}

/** What the drawer holds of a currency, and what that had cost. */
export const heldCash = (currency: string): Holding =>
  one<Holding>('SELECT amount, value FROM cash_boxes WHERE currency = :currency', { currency }) ?? {
    amount: 0,
    value: 0,
  };

function changeOfValue(box: Holding, { amount, value, known }: CashMove): number {
  if (!known) return bookValue(box, { amount, value });
  const rest = round6(amount - known.amount);
  if (rest === 0) return round6(known.value);
  const left = { amount: round6(box.amount + known.amount), value: round6(box.value + known.value) };
  return round6(known.value + bookValue(left, { amount: rest, value: (value * rest) / amount }));
}

/** A part of money that the box counted before, with the same share of its value. */
export function shareOfCash(counted: Holding, amount: number): Holding {
  if (counted.amount === 0) return { amount: 0, value: -counted.value };
  const part = Math.sign(amount) * Math.min(Math.abs(amount), Math.abs(counted.amount));
  return { amount: part, value: round6((counted.value * part) / counted.amount) };
}

/** What a posting moved in cash, and what the box counted it as. */
export const cashOf = (posting: number): Holding =>
  one('SELECT amount_native AS amount, book_value AS value FROM cash_moves WHERE posting_id = :posting', {
    posting,
  })!;
