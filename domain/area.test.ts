import { describe, expect, it } from 'vitest';
import { areaBreakdown, areaToPackagingQuantity } from './area.ts';

const packs = [
  { name: 'م²', conversionFactor: 1 },
  { name: 'box', conversionFactor: 1.44 },
  { name: 'piece', conversionFactor: 0.36 },
];

describe('an area of tiles', () => {
  it.each([
    [
      'boxes and a rest',
      3,
      { boxes: 2, pieces: 0, remainderArea: 0.12, fullBoxesArea: 4.32, fullPiecesArea: 3.24 },
    ],
    ['whole boxes', 2.88, { boxes: 2, pieces: 0, remainderArea: 0, wholeBoxes: true, wholePieces: true }],
    [
      'a box and a piece',
      3.24,
      { boxes: 2, pieces: 1, remainderArea: 0, wholeBoxes: false, wholePieces: true },
    ],
    ['a part of a box', 3.024, { boxes: 2, pieces: 0, remainderArea: 0.144, fullPiecesArea: 3.24 }],
  ])('is %s', (_what, area, expected) => {
    expect(areaBreakdown(area, packs)).toMatchObject(expected);
  });

  it('needs boxes, and an area', () => {
    expect(areaBreakdown(3, packs.slice(0, 1))).toBeNull();
    expect(areaBreakdown(0, packs)).toBeNull();
    expect(areaBreakdown(3, packs.slice(0, 2))).toMatchObject({ wholePieces: true, fullPiecesArea: null });
  });

  it('is covered by packagings', () => {
    expect(areaToPackagingQuantity(3.24, 1.44)).toBe(2.25);
    expect(areaToPackagingQuantity(1, 3)).toBe(0.334);
  });
});
