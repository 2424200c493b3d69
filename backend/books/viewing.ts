import { convert, rateFor, rateUnitFor, round6 } from '../../domain/money.ts';
import { now } from '../core/clock.ts';
import { all } from '../core/db.ts';
import { rateInForce, shopCurrencies } from '../core/rates.ts';
import { businessDayOf, lateHours } from './days.ts';

/** The currency that figures are asked for in, with the rate that its user has on the screen. Absent: the base. */
export interface ViewingQuery {
  displayCurrency?: string;
  todaysRate?: number;
}

/** Days that share a rate: what one unit of the base currency was worth on them. */
interface Span {
  first: string;
  last: string;
  factor: number;
}

/**
 * How figures come to the currency that a user looks at: what moved on a day at that day's rate, whatever it is now,
 * and what the shop has or owes at today's.
 */
export interface Viewing {
  currency: string;
  /** A balance in the base currency, at today's rate. */
  balance: (amount: number) => number;
  /** An amount held in some currency, at today's rate. */
  held: (amount: number, currency: string) => number;
  /** For `spans`, as a parameter of a query. */
  rates: string;
  /** The lowest and the highest rate of a period's days, as the shop quotes them. */
  ratesOf: (from: string, to: string) => [least: number, most: number];
  /** Whether one rate holds for all days, as in the base currency. */
  isEven: boolean;
}

export function viewing({ displayCurrency, todaysRate }: ViewingQuery = {}): Viewing {
  const shop = shopCurrencies();
  const currency = displayCurrency || shop.base;
  const rate = rateInForce(shop, currency, { currencyRate: todaysRate });
  const worth = (at: number) => convert(shop, 1, shop.base, currency, at);
  const balance = (amount: number) => round6(convert(shop, amount, shop.base, currency, rate));
  const spans =
    currency === shop.base ? [{ first: '', last: '~', factor: 1 }] : spansOf(currency, worth, worth(rate));
  return {
    currency,
    balance,
    held: (amount, code) =>
      code === currency ? amount : balance(convert(shop, amount, code, shop.base, rateFor(shop, code))),
    rates: JSON.stringify(spans),
    ratesOf: (from, to) => {
      const isPerBase = rateUnitFor(shop, currency) === shop.base;
      const rates = spans
        .filter(span => span.first <= to && span.last > from)
        .map(({ factor }) => round6(isPerBase ? factor : 1 / factor));
      return [Math.min(...rates), Math.max(...rates)];
    },
    isEven: spans.length === 1,
  };
}

/** The last rate of a day holds for all of it, and until the next one; the first one also for the days before. */
function spansOf(currency: string, worth: (rate: number) => number, todays: number): Span[] {
  const day = businessDayOf(now());
  const known = all<{ day: string; rate: number }>(
    `SELECT date(at, :late) AS day, rate FROM rates
     WHERE id IN (SELECT max(id) FROM rates WHERE code = :currency GROUP BY date(at, :late)) ORDER BY day`,
    { currency, late: `-${lateHours()} hours` },
  ).filter(past => past.day < day);
  const starts = [
    ...known.map((past, index) => ({ first: index ? past.day : '', factor: worth(past.rate) })),
    { first: known.length ? day : '', factor: todays },
  ];
  return starts.map((span, index) => ({ ...span, last: starts[index + 1]?.first ?? '~' }));
}

/** SQL: the days from `:from` to `:to` with their rates, to join with the sums of days `d`. */
export const spans = `
  (SELECT max(value ->> 'first', :from) AS first, value ->> 'last' AS last, value ->> 'factor' AS factor
   FROM json_each(:rates)) r`;

/** SQL: the condition of that join. The last day of a span belongs to the next one. */
export const onDay = 'd.day >= r.first AND d.day < r.last AND d.day <= :to';
