import { nextNumber } from '../core/counters.ts';
import { type Params, run } from '../core/db.ts';

/** Tells the tills that something about these products changed. */
export const noteChange = (where: string, params: Params = {}): number =>
  run(`UPDATE products SET changed_seq = :seq WHERE ${where}`, { ...params, seq: nextNumber('stockFeed') });
