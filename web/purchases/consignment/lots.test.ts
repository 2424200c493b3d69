import { expect, it } from 'vitest';
import { soldPercentage } from './lots.ts';

const item = (quantityReceived: number, quantityRemaining: number) => ({
  quantityReceived,
  quantityRemaining,
  productName: 'Honey',
  referencePrice: null,
  averageSoldPrice: null,
});

it.each([
  [[item(5, 2), item(3, 3)], 38],
  [[], 0],
  [[item(0, 0)], 0],
])('says how much of a lot is sold: %#', (items, percentage) => {
  expect(soldPercentage({ items })).toBe(percentage);
});
