import { expect, it } from 'vitest';
import { barLengths, donutArcs } from './shapes.ts';

it.each([
  [
    [100, 50, 0, -250],
    [100, 50, 2, 2],
  ],
  [
    [0.5, 0],
    [50, 2],
  ],
  [[], []],
])('draws bars of %j', (values, lengths) => expect(barLengths(values)).toEqual(lengths));

it.each([
  [[5], [100]],
  [
    [1, 1, 1],
    [33.3, 33.3, 33.3],
  ],
  [
    [3, 0, 1],
    [75, 25],
  ],
  [[0, 0], []],
])('shares out %j', (values, shares) => {
  const arcs = donutArcs(values.map(value => ({ label: '', color: '', value })));
  expect(arcs.map(({ percentage }) => percentage)).toEqual(shares);
});
