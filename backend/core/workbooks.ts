import { setImmediate } from 'node:timers/promises';
import multipart from '@fastify/multipart';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { CURRENCIES } from '../../domain/currencies.ts';
import { parseTyped } from '../../domain/digits.ts';
import type { PartyImportResult } from '../../domain/records/party.ts';
import { searchKey } from '../../domain/search-key.ts';
import { run, transaction } from './db.ts';
import { type Actor, actorOf, languageOf } from './http.ts';
import { longRead } from './long-read.ts';
import { type Message, Refusal, invalid } from './refusal.ts';
import { type Cell, cellsOf, tooLong, workbookOf } from './workbook-file.ts';

export type { Cell, Sheet } from './workbook-file.ts';

export const WORKBOOK_TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

export const writeWorkbook = longRead(import.meta.url, workbookOf);
const readWorkbook = longRead(import.meta.url, cellsOf, { seconds: 30 });

export const acceptUploads = (app: FastifyInstance) =>
  app.register(multipart, { limits: { files: 1, fileSize: 10 * 1024 * 1024 } });

/** The headings of a sheet's columns, and what else they are called. An import knows them all. */
type Headings = readonly [...Message, ...others: string[]];
export type Columns<Key extends string> = Readonly<Record<Key, Headings>>;

export const headingsOf = (columns: Columns<string>, language: 'en' | 'ar'): string[] =>
  Object.values(columns).map(names => names[language === 'ar' ? 1 : 0]);

/** What became of a row, where a pass decided that. */
type Pass<Key extends string> = (actor: Actor, row: Record<Key, string>) => 'created' | 'skipped' | void;

/** Rows that are saved together. The tills get their turn between them. */
const ROWS_AT_ONCE = 50;

/**
 * Takes the rows of an uploaded workbook one after the other, with every cell as a trimmed text. A row that is refused
 * is named in the result and leaves nothing behind; the others are kept. A later pass finds what an earlier one added.
 */
export async function importWorkbook<Key extends string>(
  request: FastifyRequest,
  columns: Columns<Key>,
  ...passes: Pass<Key>[]
): Promise<PartyImportResult> {
  const [actor, language] = [actorOf(request), languageOf(request)];
  const result: PartyImportResult = { created: 0, skipped: 0, errors: 0, errorMessages: [] };
  const sheet = await uploadedRows(request, columns);
  if (!sheet) return { ...result, errors: 1, errorMessages: [unreadable[language]] };
  // No error, but prices under a heading of another program's would be missed too late.
  if (sheet.unknown.length) result.errorMessages.push(`${notRead[language]} ${sheet.unknown.join(' | ')}`);

  let pending = sheet.rows
    .map((row, index) => ({ row, number: index + 2 }))
    .filter(({ row }) => Object.values(row).some(Boolean));
  for (const pass of passes) {
    const isTaken = ({ row, number }: (typeof pending)[number]): boolean => {
      const outcome = attempt(() => pass(actor, row));
      if (outcome instanceof Refusal) {
        result.errors++;
        const message = String(outcome.body(language).message).replace(SCREEN_MARKS, '');
        result.errorMessages.push(`${rowName[language]} ${number}: ${message}`);
        return false;
      }
      if (outcome) result[outcome]++;
      return true;
    };
    const taken: typeof pending = [];
    for (let start = 0; start < pending.length; start += ROWS_AT_ONCE) {
      const together = pending.slice(start, start + ROWS_AT_ONCE);
      taken.push(...transaction(() => together.filter(isTaken)));
      await setImmediate();
    }
    pending = taken;
  }
  return result;
}

/** What screens look for in a message, and users needn't read. */
const SCREEN_MARKS = /^BARCODE_DUPLICATE: | \((name|phone number) already exists\)/;

const rowName = { en: 'Row', ar: 'السطر' };
const unreadable = {
  en: 'This file can’t be read. Choose an Excel workbook (.xlsx) with headings like those of an export.',
  ar: 'تعذّرت قراءة الملف. اختر ملف إكسل (.xlsx) بعناوين أعمدة مثل عناوين ملف التصدير.',
};

const notRead = {
  en: 'Columns that were not read, because an export has none with these headings:',
  ar: 'أعمدة لم تُقرأ لأن ملف التصدير لا يحوي عناوينها:',
};

/** The code of a currency that is named by it, by its symbol or its name; other texts stay as they are. */
export function currencyIn(text: string): string {
  const named = CURRENCIES.filter(({ code, symbolEn, symbolAr, nameEn, nameAr }) =>
    [code, symbolEn, symbolAr, nameEn, nameAr, nameAr.split(' ')[0]!].some(name => isSame(name, text)),
  );
  return named.length === 1 ? named[0]!.code : text;
}

/** The number in a cell; an empty one is 0. */
export function numberIn(text = ''): number {
  const number = text ? parseTyped(text) : 0;
  if (number !== null) return number;
  throw invalid(['“{text}” is not a number.', '«{text}» ليس رقماً.'], { text });
}

/** Cells hold whatever length; names, codes and the like don't. */
export function refuseLong(texts: readonly string[]): void {
  if (texts.some(text => text.length > 255)) {
    throw invalid(['One of the texts is too long.', 'أحد النصوص طويل جداً.']);
  }
}

/** The rows under the headings; none when the file is no such workbook, which always has names. */
async function uploadedRows<Key extends string>(
  request: FastifyRequest,
  columns: Columns<Key>,
): Promise<{ rows: Record<Key, string>[]; unknown: string[] } | undefined> {
  const cells = await readUpload(request).catch((error: { statusCode?: number }) => {
    if (error instanceof Refusal) throw error;
    if (error.statusCode === 413) throw tooLong();
    return [];
  });
  const [headings = [], ...rows] = cells.map(row => row.map(cell => String(cell ?? '').trim()));
  const places = Object.entries<Headings>(columns).map(
    ([key, names]) => [key, headings.findIndex(heading => isOneOf(names, heading))] as const,
  );
  if (places.some(([key, place]) => key === 'name' && place < 0)) return undefined;
  return {
    rows: rows.map(
      row => Object.fromEntries(places.map(([key, place]) => [key, row[place] ?? ''])) as Record<Key, string>,
    ),
    unknown: headings.filter(
      heading => heading && !Object.values<Headings>(columns).some(names => isOneOf(names, heading)),
    ),
  };
}

/** "باركود" is "الباركود". */
const plain = (text: string): string => searchKey(text).replace(/^ال/, '');
const isSame = (one: string, other: string): boolean => plain(one) === plain(other);

const isOneOf = (names: readonly string[], heading: string): boolean =>
  names.some(name => isSame(name, heading));

async function readUpload(request: FastifyRequest): Promise<Cell[][]> {
  const file = await request.file();
  return file ? readWorkbook(await file.toBuffer()) : [];
}

/** Does the work or, when it is refused, undoes just that and answers why. */
function attempt<Result>(work: () => Result): Result | Refusal {
  run('SAVEPOINT attempt');
  try {
    return work();
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    run('ROLLBACK TO attempt');
    return error;
  } finally {
    run('RELEASE attempt');
  }
}
