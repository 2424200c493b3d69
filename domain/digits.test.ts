import { expect, test } from 'vitest';
import { parseAmount } from './digits.ts';

test.each([
  ['1250', 1250],
  [' 1,250,000.50 ', 1250000.5],
  ['.5', 0.5],
  ['12.', 12],
  ['-3', -3],
  ['١٢٥٠٫٥', 1250.5],
  ['١٬٢٥٠', 1250],
  ['۷۵', 75],
  ['1,5', null],
  ['1,25,000', null],
  ['', null],
  ['.', null],
  ['-', null],
  ['1e5', null],
  ['12a', null],
])('%j is read as %j', (text, amount) => {
  expect(parseAmount(text)).toBe(amount);
});
