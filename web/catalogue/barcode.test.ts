import { expect, it } from 'vitest';
import { codeTyped } from './barcode.ts';

it.each([
  ['a code', '6211000000015', '6211000000015', '6211000000015'],
  ['a code in Arabic letters', 'شلآ-١', 'aB-1', 'aB-1'],
  ['a second scan behind the first', '62110000000156211000000022', '6211000000022', '6211000000022'],
  ['a code whose end was typed fast', '62١1000015', '1000015', '6211000015'],
])('%s', (_what, text, scanned, expected) => {
  expect(codeTyped(text, scanned)).toBe(expected);
});
