import { round6 } from '../../domain/money.ts';

/** Something held at a value: foreign cash in a box, goods on the shelf. */
export interface Holding {
  amount: number;
  value: number;
}

/**
 * What a change moves a holding's value by. What leaves goes at the average value of what is held, the last of it at
 * exactly the rest; what comes, and what goes beyond zero, has its own value.
 */
export function bookValue(held: Holding, change: Holding): number {
  if (held.amount === 0 || change.amount === 0 || Math.sign(held.amount) === Math.sign(change.amount)) {
    return round6(change.value);
  }
  const rest = round6(held.amount + change.amount);
  if (rest === 0) return -held.value;
  if (Math.sign(rest) === Math.sign(held.amount)) return round6((held.value * change.amount) / held.amount);
  return round6(-held.value + (change.value * rest) / change.amount);
}
