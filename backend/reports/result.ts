import { ACCOUNTS } from '../books/accounts.ts';
import { one } from '../core/db.ts';

const wastage = `'${ACCOUNTS.wastage}'`;
const inventoryGains = `'${ACCOUNTS.inventoryGains}'`;
const fx = `'${ACCOUNTS.fxRevaluation}', '${ACCOUNTS.realizedFx}'`;

/** What the shop earned over a period, in the base currency. Costs, wastage and gains are positive. */
export interface Result {
  revenue: number;
  cost: number;
  operating: number;
  wastage: number;
  gain: number;
  fx: number;
}

const sum = (condition: string, sign: '' | '-' = '') =>
  `round(coalesce(${sign}sum(amount) FILTER (WHERE ${condition}), 0), 6)`;

/** Business days, both included. Closing a year moves results without making any. */
export const resultOf = (from: string, to: string): Result =>
  one(
    `SELECT ${sum(`section = 'revenue'`, '-')} AS revenue, ${sum(`section = 'cost'`)} AS cost,
            ${sum(`section IN ('operating', 'other') AND account NOT IN (${wastage}, ${inventoryGains}, ${fx})`)} AS operating,
            ${sum(`account = ${wastage}`)} AS wastage, ${sum(`account = ${inventoryGains}`, '-')} AS gain,
            ${sum(`account IN (${fx})`, '-')} AS fx
     FROM postings p JOIN posting_lines l ON l.posting_id = p.id JOIN accounts a ON a.code = l.account
     WHERE business_date BETWEEN :from AND :to AND source_type <> 'PERIOD_CLOSE'`,
    { from, to },
  )!;
