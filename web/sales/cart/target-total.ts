import { round } from '../../../domain/money.ts';

/** What the cashier wants a line to come to is reached by its quantity or by its price. */
export type TargetTotalResult =
  { type: 'quantity'; value: number; total: number } | { type: 'price'; value: number };

export const quantityForTotal = (total: number, unitPrice: number): number => round(total / unitPrice, 3);

/** The shortest unit price that still makes the total, to the hundredth. */
export function unitPriceForExactTotal(total: number, quantity: number): number {
  const cents = Math.round(total * 100);
  const prices = [2, 3, 4, 5, 6].map(decimals => round(total / quantity, decimals));
  return prices.find(price => Math.round(price * quantity * 100) === cents) ?? prices.at(-1)!;
}
