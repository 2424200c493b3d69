import { DatabaseSync } from 'node:sqlite';
import { expect, it } from 'vitest';
import { stockLevel, stockLevelInSql } from './low-stock.ts';

it.each([
  [-3, 'low'],
  [0, 'soldOut'],
  [0.5, 'low'],
  [10, 'low'],
  [10.5, 'enough'],
])('calls a stock of %d %s, in SQL, too', (quantity, level) => {
  const { inSql } = new DatabaseSync(':memory:')
    .prepare(`SELECT ${stockLevelInSql(`${quantity}`)} AS inSql`)
    .get()!;
  expect([stockLevel(quantity), inSql]).toEqual([level, level]);
});
