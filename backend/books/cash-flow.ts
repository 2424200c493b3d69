import { sumOf } from '../../domain/money.ts';
import { all } from '../core/db.ts';
import type { Drawer } from './cash.ts';
import { type Viewing, onDay, spans } from './viewing.ts';

export interface CashFlow {
  currency: string;
  drawer: Drawer;
  /** In the currency itself; what left is negative. */
  amount: number;
  /** In the currency that is looked at, each day's at its own rate. */
  value: number;
}

/** The cash that moved over a period. Business days, both included. */
export const cashFlows = (from: string, to: string, { rates, currency }: Viewing): CashFlow[] =>
  all(
    `SELECT currency, drawer, round(sum(amount), 6) AS amount,
            round(sum(iif(currency = :currency, amount, value * factor)), 6) AS value
     FROM ${spans} CROSS JOIN cash_days d ON ${onDay} GROUP BY currency, drawer ORDER BY currency, drawer`,
    { from, to, rates, currency },
  );

interface CashBalance {
  currency: string;
  amount: number;
}

/** What the drawer held at the end of a business day, in each currency. */
export const cashAtEndOf = (day: string): CashBalance[] =>
  all(
    `SELECT currency, round(sum(amount), 6) AS amount FROM cash_days WHERE day <= :day
     GROUP BY currency ORDER BY currency`,
    { day },
  );

/** Cash of several currencies together, at today's rates. */
export const worthOf = (cash: readonly CashBalance[], view: Viewing): number =>
  sumOf(cash, ({ amount, currency }) => view.held(amount, currency));
