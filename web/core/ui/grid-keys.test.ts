import { expect, it } from 'vitest';
import { type Cell, placeAfter } from './grid-keys.ts';

const rows: Cell[][] = [
  ['product', 'qty', 'price'],
  ['product', 'misccost', 'qty', 'price'],
  ['product', 'qty'],
];

it.each<[key: string, isRtl: boolean, from: [number, Cell], to: [number, Cell] | null]>([
  ['ArrowRight', false, [0, 'product'], [0, 'qty']],
  ['ArrowRight', false, [0, 'price'], [1, 'product']],
  ['ArrowLeft', false, [1, 'product'], [0, 'price']],
  ['ArrowLeft', true, [0, 'product'], [0, 'qty']],
  ['ArrowRight', true, [0, 'product'], null],
  ['ArrowDown', false, [0, 'qty'], [1, 'qty']],
  ['ArrowUp', false, [1, 'misccost'], [0, 'product']],
  ['ArrowDown', false, [1, 'price'], [2, 'qty']],
  ['ArrowDown', false, [2, 'qty'], null],
])('%s (right to left: %s) leads from %j to %j', (key, isRtl, [row, cell], to) => {
  expect(placeAfter(rows, { row, cell }, key, isRtl)).toEqual(to && { row: to[0], cell: to[1] });
});
