import { expect, test } from 'vitest';
import { type LabelPage, computeA4Grid, labelPageSize, sheetCount } from './label-pages.ts';

const label = (labelWidthMm: number, labelHeightMm: number) => ({ labelWidthMm, labelHeightMm });

test.each<[LabelPage, number, number]>([
  [{ output: 'label', ...label(40, 30) }, 40_000, 30_000],
  [{ output: 'label', ...label(40.5, 30.5), gapMm: 2.5 }, 40_500, 33_000],
  [{ output: 'label', ...label(40, 30), gapMm: -3 }, 40_000, 30_000],
  [{ output: 'label', ...label(40, 30), gapMm: NaN }, 40_000, 30_000],
  [{ output: 'roll', ...label(40, 30) }, 72_000, 30_000],
  [{ output: 'roll', ...label(40, 30), rollWidthMm: 58, gapMm: 2 }, 58_000, 32_000],
  [{ output: 'a4', ...label(100, 80), gapMm: 3 }, 210_000, 297_000],
])('the page of %o', (page, width, height) => {
  expect(labelPageSize(page)).toEqual({ width, height });
});

test.each([
  [label(40, 30), 4, 9],
  [{ ...label(40, 30), marginMm: 0, gutterMm: 0 }, 5, 9],
  [label(200, 30), 1, 9],
  [label(400, 500), 1, 1],
  [label(25, 15), 7, 17],
])('a sheet of %o', (size, cols, rows) => {
  expect(computeA4Grid(size)).toMatchObject({ cols, rows, perSheet: cols * rows });
});

test.each([
  [36, 36, 1],
  [37, 36, 2],
  [0, 36, 0],
  [undefined, 36, 0],
  [10, 0, 10],
])('%s labels at %s to a sheet need %s', (labels, perSheet, sheets) => {
  expect(sheetCount(labels, perSheet)).toBe(sheets);
});
