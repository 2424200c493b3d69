import { mkdtempSync, renameSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { closeDatabase, openDatabase, run } from './db.ts';
import { endless, greedy, note, refused, writing } from './long-read.fixtures.ts';
import { endLongReads } from './long-read.ts';

const folder = mkdtempSync(join(tmpdir(), 'sarvo-long-read-'));
const file = join(folder, 'shop');
const save = (what: string) => run(`INSERT OR REPLACE INTO settings VALUES ('note', :what)`, { what });

beforeAll(() => openDatabase(file));
afterAll(() => {
  endLongReads();
  closeDatabase();
  rmSync(folder, { recursive: true });
});

test('it sees what was saved before, also in a database that took the place of another', async () => {
  for (const what of ['first', 'second']) {
    save(what);
    expect(await note()).toBe(what);
  }
  closeDatabase();
  renameSync(file, `${file}-old`);
  openDatabase(file);
  save('new shop');
  expect(await note()).toBe('new shop');
});

test('refusals come back in both languages; writing fails', async () => {
  const refusal = await refused(new Set(['A', 'B'])).catch(error => error);
  expect(refusal.status).toBe(400);
  expect([refusal.body('en').message, refusal.body('ar').message]).toEqual(['No A,B', 'لا \u2068A,B\u2069']);
  await expect(writing()).rejects.toMatchObject({ errcode: 8 });
});

test('one without measure ends alone, in memory and in time', async () => {
  save('kept');
  const ended = Promise.all(
    [greedy, endless].map(read => expect(read()).rejects.toMatchObject({ status: 503 })),
  );
  expect(await note()).toBe('kept');
  await ended;
  expect(await note()).toBe('kept');
});
