import { round6 } from './money.ts';

/** The time of day in these is that of sending; only the day is the user's. */
const DAYS = /^(expense|payment|purchase)Date$/;
/**
 * The next shift may have begun since, an offline queue adds when, where and by whom a sale was made, what is sold may
 * have got another name, and what was counted is longer ago.
 */
const OF_SENDING = ['shiftId', 'createdAt', 'soldBy', 'soldIn', 'inWords', 'secondsAgo'];
/** What earlier versions didn't send: what one of them recorded may be sent again by this one. */
const NEWER = ['rateOf', 'sellingPriceNative', 'sellingPriceCurrency'];

/** Earlier versions rounded them. */
const UNIT_PRICES = ['unitPrice', 'costPerItem', 'costOverride', 'sellingPriceOverride'];

/** What a request says but for the names in `but`, as a text: the same when it is sent again because its answer got lost. */
export const contentOf = (body: unknown, but: readonly string[] = []): string =>
  JSON.stringify({ ...(body as object) }, (name, value: unknown) => {
    if (OF_SENDING.includes(name) || NEWER.includes(name) || but.includes(name)) return undefined;
    if (typeof value === 'number' && UNIT_PRICES.includes(name)) return round6(value);
    return typeof value === 'string' && DAYS.test(name) ? value.slice(0, 10) : value;
  });
