import { expect, it } from 'vitest';
import { placeAfter } from './grid-keys.ts';

const [name, cost, quantity, price] = [0, 1, 2, 3];
const rows = [
  [name, quantity, price],
  [name, cost, quantity, price],
  [name, quantity],
];

it.each<[key: string, isRtl: boolean, from: [row: number, cell: number], to: [number, number] | null]>([
  ['ArrowRight', false, [0, name], [0, quantity]],
  ['ArrowRight', false, [0, price], [1, name]],
  ['ArrowLeft', false, [1, name], [0, price]],
  ['ArrowLeft', true, [0, name], [0, quantity]],
  ['ArrowRight', true, [0, name], null],
  ['ArrowDown', false, [0, quantity], [1, quantity]],
  ['ArrowUp', false, [1, cost], [0, name]],
  ['ArrowDown', false, [1, price], [2, quantity]],
  ['ArrowDown', false, [2, quantity], null],
])('%s (right to left: %s) leads from %j to %j', (key, isRtl, [row, cell], to) => {
  const place = placeAfter(row => rows[row] ?? [], { row, cell }, key, isRtl);
  expect(place).toEqual(to && { row: to[0], cell: to[1] });
});
