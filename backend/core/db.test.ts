import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { afterAll, expect, test } from 'vitest';
import { closeDatabase, openDatabase } from './db.ts';

const folder = mkdtempSync(join(tmpdir(), 'sarvo-db-'));
afterAll(() => rmSync(folder, { recursive: true }));

test.each([
  ['damaged', (file: string) => writeFileSync(file, 'no database '.repeat(1000)), 'is damaged'],
  ['foreign', (file: string) => sql(file, 'CREATE TABLE notes (text)'), 'another program'],
  ['newer', (file: string) => sql(file, 'PRAGMA user_version = 999'), 'newer version'],
])('a %s file is refused with the reason and left as it was', (name, prepare, reason) => {
  const file = join(folder, name);
  if (name === 'newer') openDatabase(file);
  closeDatabase();
  prepare(file);
  const before = readFileSync(file);
  expect(() => openDatabase(file)).toThrow(reason);
  expect(readFileSync(file)).toEqual(before);
});

function sql(file: string, text: string): void {
  const db = new DatabaseSync(file);
  db.exec(text);
  db.close();
}
