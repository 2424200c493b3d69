import { all, run } from '../core/db.ts';

/** The last number that was given in each table whose numbers are never given again. */
export interface LastNumber {
  name: string;
  last: number;
}

export const lastNumbers = (): LastNumber[] => all('SELECT name, seq AS last FROM sqlite_sequence');

/** People read and write down these; nobody sees how far the others jump. */
const PRINTED = ['sales', 'payments', 'purchases', 'table_orders', 'repair_tickets'];

/**
 * Begins well above every number that can have been given since these data were saved: a till may still hold it. The
 * shop's present data tell how far it got, if they can be read; the rest is left to distance and chance.
 */
export function skipNumbers(given: readonly LastNumber[], { isNewShop = false } = {}): void {
  for (const { name, last } of lastNumbers()) {
    if (isNewShop && PRINTED.includes(name)) continue;
    const known = Math.max(last, given.find(other => other.name === name)?.last ?? 0);
    const next = PRINTED.includes(name)
      ? (Math.floor(known / 100_000) + 1) * 100_000
      : known + 100_000 + Math.floor(Math.random() * 1_000_000);
    run('UPDATE sqlite_sequence SET seq = :next WHERE name = :name', { name, next });
  }
}
