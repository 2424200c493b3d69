import { expect, it } from 'vitest';
import { quantityForTotal, unitPriceForExactTotal } from './target-total.ts';

it.each([
  { total: 5000, unitPrice: 22_000, quantity: 0.227, price: 22_026.43 },
  { total: 10, unitPrice: 3, quantity: 3.333, price: 3 },
  { total: 500, unitPrice: 250, quantity: 2, price: 250 },
])(
  '$total at $unitPrice is $quantity, at $price to make the total',
  ({ total, unitPrice, quantity, price }) => {
    expect(quantityForTotal(total, unitPrice)).toBe(quantity);
    expect(unitPriceForExactTotal(total, quantity)).toBe(price);
  },
);
