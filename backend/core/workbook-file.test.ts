import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { inflateRawSync } from 'node:zlib';
import { readSheet } from 'read-excel-file/universal';
import { expect, test } from 'vitest';
import { cellsOf, workbookOf } from './workbook-file.ts';

test('texts come back as they were, however they look, and numbers as numbers', async () => {
  const rows = [
    ['الاسم', 'Code', 'Amount', 'Yes'],
    ['=1+1', '0093', 1_234.5, true],
    ['<سرفو> & "ش"', null, null, null],
    [null, null, null, null],
    ['2027-01-31', '1', -0.000001, false],
  ];
  expect(await cellsOf(await workbookOf(rows, 'ar'))).toEqual(rows);
});

test('a workbook holds several sheets with headings in bold, widths, number formats and the direction', async () => {
  const rows = [
    ['Account', 'Balance'],
    ['Cash', 1_250_000_000],
  ];
  const sheet = { rows, formats: [undefined, '#,##0.00'], widths: [33] };
  const file = await workbookOf([{ ...sheet, name: 'الصندوق' }, sheet], 'ar');
  expect(await readSheet(new Uint8Array(file).buffer, 'الصندوق')).toEqual(rows);
  expect(partOf(file, 'xl/worksheets/sheet2.xml')).toMatch(/rightToLeft="1".*width="33".*width="20"/);
  expect(partOf(file, 'xl/styles.xml')).toMatch(/#,##0\.00.*<b\/>/);
});

test('a list of choices for all cells of a sheet takes no time', { timeout: 2000 }, async () => {
  const file = readFileSync(join(import.meta.dirname, 'validated-cells.xlsx'));
  expect(await cellsOf(file)).toEqual([['Name'], ['Ali']]);
});

test('a file with too many rows says so', async () => {
  const file = await workbookOf(Array<string[]>(50_001).fill(['Tea']), 'en');
  await expect(cellsOf(file)).rejects.toMatchObject({ status: 400 });
});

/** A packed file, found by the name that stands before it. */
function partOf(zip: Buffer, name: string): string {
  const at = zip.indexOf(name);
  const start = at + name.length + zip.readUInt16LE(at - 2);
  return inflateRawSync(zip.subarray(start)).toString();
}
