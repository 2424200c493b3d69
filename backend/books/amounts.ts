import { round6 } from '../../domain/money.ts';
import { invalid } from '../core/refusal.ts';

/** Beyond this, numbers lose the decimals that the books need. */
const LARGEST = 1e13;

/** An amount as the books keep it. */
export function booked(amount: number): number {
  if (Math.abs(amount) <= LARGEST) return round6(amount);
  throw invalid(['This amount is too large.', 'هذا المبلغ كبير جداً.']);
}
