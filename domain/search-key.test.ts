import { expect, test } from 'vitest';
import { searchKey } from './search-key.ts';

test.each([
  ['قهوة', 'قهوه'],
  ['أحمد', 'احمد'],
  ['شَـاي', 'شاي'],
  ['مصطفى', 'مصطفي'],
  ['Cola ٣٣٠', 'cola 330'],
  ['Cola', 'Cola\u2069\u200f'],
  ['PİRİNÇ', 'pirinç'],
  ['BALIK', 'balık'],
])('%s is found as %s', (written, typed) => {
  expect(searchKey(written)).toBe(searchKey(typed));
});
