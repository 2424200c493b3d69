import { type ShopCurrencies, round6, sumOf } from '../../domain/money.ts';
import { all, insert, one, run } from '../core/db.ts';
import { refuseForeign } from '../core/rates.ts';
import { ACCOUNTS } from './accounts.ts';
import { booked } from './amounts.ts';
import { type Holding, bookValue } from './book-value.ts';
import type { Line } from './lines.ts';
import { firstChanged } from './replay.ts';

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
   * The posting that first moved the money which this corrects, gives back or undoes. The box is worth what it would be,
   * had that moved the right money at once, whatever happened since.
   */
  origin?: number;
}

/** Moves cash and answers the lines that follow: the box at its book value, and what the exchange rate made or lost. */
export function moveCash(posting: number, given: CashMove, shop: ShopCurrencies): Line[] {
  const move = { ...given, amount: booked(given.amount), value: booked(given.value) };
  refuseForeign(shop, move.currency);
  const isBase = move.currency === shop.base;
  const box = heldCash(move.currency);
  const bookChange = isBase ? move.amount : move.origin ? correctionOf(box, move) : changeOfValue(box, move);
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
    `INSERT INTO cash_moves (posting_id, currency, drawer, amount_native, value, book_value, origin)
     VALUES (:posting, :currency, :drawer, :amount, :value, :bookChange, :origin)`,
    {
      posting,
      currency: move.currency,
      drawer: move.drawer,
      amount: move.amount,
      value: move.value,
      bookChange,
      origin: move.origin ?? null,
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

/** Without an amount there is nothing that could be worth anything. */
const changeOfValue = (box: Holding, move: Holding): number => (move.amount === 0 ? 0 : bookValue(box, move));

/** What the box is worth more once its moves since then are gone through again, with this one among them. */
export function correctionOf(
  box: Holding,
  { currency, origin, amount, value }: Omit<CashMove, 'drawer'>,
): number {
  const start = firstChanged('cash_moves', currency, origin!);
  const moves = all<Holding & { booked: number }>(
    `SELECT round(sum(amount), 6) AS amount, round(sum(value), 6) AS value, sum(booked) AS booked
     FROM (SELECT coalesce(origin, posting_id) AS first, amount_native AS amount, value, book_value AS booked
           FROM cash_moves WHERE posting_id >= :start AND currency = :currency
           UNION ALL SELECT :origin, :amount, :value, 0)
     GROUP BY first ORDER BY first`,
    { start, currency, origin: origin!, amount, value },
  );
  const held = {
    amount: round6(box.amount + amount - sumOf(moves, move => move.amount)),
    value: round6(box.value - sumOf(moves, move => move.booked)),
  };
  for (const move of moves) {
    held.value = round6(held.value + changeOfValue(held, move));
    held.amount = round6(held.amount + move.amount);
  }
  return round6(held.value - box.value);
}
