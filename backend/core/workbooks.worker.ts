import { parentPort, workerData } from 'node:worker_threads';
import { inflateRawSync } from 'node:zlib';
import ExcelJS, { type CellValue } from 'exceljs';
import type { Cell, WorkbookJob } from './workbooks.ts';

const MAX_ROWS = 50_000;
const MAX_COLUMNS = 50;
const MAX_UNPACKED = 200 * 1024 * 1024;

const job = workerData as WorkbookJob;
parentPort!.postMessage('bytes' in job ? await read(job.bytes) : await write(job.rows, job.rightToLeft));

async function read(bytes: Uint8Array): Promise<Cell[][]> {
  checkUnpackedSize(Buffer.from(bytes));
  const workbook = new ExcelJS.Workbook();
  await workbook.xlsx.load(bytes.slice().buffer);
  const sheet = workbook.worksheets[0]!;
  if (sheet.rowCount > MAX_ROWS) throw new Error(`The first sheet has ${sheet.rowCount} rows`);
  return Array.from({ length: sheet.rowCount }, (_row, index) => {
    const row = sheet.getRow(index + 1);
    const length = Math.min(row.cellCount, MAX_COLUMNS);
    return Array.from({ length }, (_cell, column) => plain(row.getCell(column + 1).value));
  });
}

/** A few kilobytes can unpack to more than the computer's memory, so that is tried with a limit first. */
function checkUnpackedSize(zip: Buffer): void {
  const directoryEntry = Buffer.from('PK\x01\x02', 'latin1');
  let left = MAX_UNPACKED;
  for (let at = zip.indexOf(directoryEntry); at >= 0; at = zip.indexOf(directoryEntry, at + 46)) {
    const isDeflated = zip.readUInt16LE(at + 10) === 8;
    const header = zip.readUInt32LE(at + 42);
    const start = header + 30 + zip.readUInt16LE(header + 26) + zip.readUInt16LE(header + 28);
    const packed = zip.subarray(start, start + zip.readUInt32LE(at + 20));
    if (isDeflated) left -= inflateRawSync(packed, { maxOutputLength: left }).length;
  }
}

/** Formulas and links count as what they show. */
function plain(value: CellValue): Cell {
  if (value === null || value === undefined) return null;
  if (typeof value !== 'object') return value;
  if (value instanceof Date) return value.toISOString().slice(0, 10);
  if ('richText' in value) return value.richText.map(part => part.text).join('');
  if ('text' in value) return plain(value.text);
  return 'result' in value ? plain(value.result) : null;
}

async function write(rows: readonly Cell[][], rightToLeft: boolean): Promise<Uint8Array> {
  const workbook = new ExcelJS.Workbook();
  const sheet = workbook.addWorksheet('Sarvo', { views: [{ state: 'frozen', ySplit: 1, rightToLeft }] });
  sheet.addRows(rows as Cell[][]);
  sheet.getRow(1).font = { bold: true };
  rows[0]!.forEach((_heading, index) => {
    const column = sheet.getColumn(index + 1);
    const cells = rows.map(row => row[index] ?? '');
    column.width = Math.min(
      cells.reduce<number>((width, cell) => Math.max(width, String(cell).length), 8) + 2,
      50,
    );
    // Keeps the leading zeros of codes and phone numbers when somebody edits them.
    if (cells.slice(1).some(cell => typeof cell === 'string' && cell)) column.numFmt = '@';
  });
  return new Uint8Array(await workbook.xlsx.writeBuffer());
}
