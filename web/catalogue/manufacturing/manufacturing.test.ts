import { expect, it } from 'vitest';
import { consumptionOf, totalProduced } from './consumption.ts';

const cake = {
  id: 1,
  name: 'Cake',
  baseUnit: 'piece',
  recipeYield: 12,
  ingredients: [
    { ingredientName: 'Sugar', quantity: 0.3333, ingredientStock: 0.833, ingredientBaseUnit: 'kg' },
    { ingredientName: 'Eggs', quantity: 4, ingredientStock: 9, ingredientBaseUnit: 'piece' },
    { ingredientName: 'Gas', quantity: 1, ingredientStock: null, ingredientBaseUnit: 'piece' },
  ],
};

it('tells what batches make and take, and what runs short', () => {
  expect(totalProduced(cake, 2.5)).toBe(30);
  expect(totalProduced({ ...cake, recipeYield: 0 }, 2)).toBe(2);
  expect(consumptionOf(cake, 2.5).map(({ needed, isShort }) => [needed, isShort])).toEqual([
    [0.833, false],
    [10, true],
    [2.5, false],
  ]);
});
