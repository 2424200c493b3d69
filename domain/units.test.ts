import { expect, test } from 'vitest';
import { baseUnitEquivalentText } from './units.ts';

const line = (quantity: number, conversionFactor: number, baseUnit: string | null = 'piece') => ({
  quantity,
  baseUnit,
  packaging: { conversionFactor },
});

test.each([
  [line(2, 12), '24 pieces'],
  [line(-200, 12.5), '2,500 pieces'],
  [line(1, 0.33333), '0.333 pieces'],
  [line(3, 1 + 1e-10), ''],
  [line(0, 12), ''],
  [line(2, -12), ''],
  [line(2, NaN), ''],
  [line(2, 12, null), ''],
  [{ quantity: 2, baseUnit: 'piece' }, ''],
  [null, ''],
])('%j in base units is %j', (packaged, text) => {
  expect(baseUnitEquivalentText(packaged, 'en')).toBe(text);
});
