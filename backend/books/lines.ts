import { round6 } from '../../domain/money.ts';
import { insert } from '../core/db.ts';
import { booked } from './amounts.ts';

/** One side of a posting: debits are positive. */
export interface Line {
  account: string;
  value: number;
  /** Key and parameter of the journal's wording. */
  text?: string;
  textParam?: string;
}

const CONTROL_ACCOUNTS = new Set(['1100', '1200', '1300', '2100', '3150']);
/** Rounding of single values may leave this much. */
const ROUNDING_REST = 0.00001;

/** Writes a posting's lines: those given, and those that follow from its moves, one per account. */
export function writeLines(posting: number, given: readonly Line[], derived: readonly Line[]): void {
  const control = given.find(line => CONTROL_ACCOUNTS.has(line.account));
  if (control) throw new Error(`Account ${control.account} follows from moves and can't be posted to`);
  const own = given.map(line => ({ ...line, value: booked(line.value) }));
  const sums = new Map<string, number>();
  for (const { account, value } of derived) sums.set(account, booked((sums.get(account) ?? 0) + value));

  const size = [...own.map(line => line.value), ...sums.values()].reduce(
    (sum, value) => sum + Math.abs(value),
    0,
  );
  const rest = round6(
    [...own.map(line => line.value), ...sums.values()].reduce((sum, value) => sum + value, 0),
  );
  if (Math.abs(rest) > ROUNDING_REST + size * 1e-12) throw new Error(`Posting ${posting} is off by ${rest}`);
  if (rest !== 0) {
    if (own[0]) own[0].value = round6(own[0].value - rest);
    else sums.set('5150', round6((sums.get('5150') ?? 0) - rest));
  }

  for (const line of own) writeLine(posting, line, false);
  for (const [account, value] of sums) writeLine(posting, { account, value }, true);
}

function writeLine(posting: number, { account, value, text, textParam }: Line, derived: boolean): void {
  if (value === 0) return;
  insert(
    `INSERT INTO posting_lines (posting_id, account, amount, derived, text_key, text_param)
     VALUES (:posting, :account, :value, :derived, :text, :textParam)`,
    { posting, account, value, derived: Number(derived), text: text ?? null, textParam: textParam ?? null },
  );
}
