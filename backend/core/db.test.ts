import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { afterAll, expect, test } from 'vitest';
import { openTestShop } from '../testing.ts';
import { closeDatabase, openDatabase, run, value, whenFree } from './db.ts';

const folder = mkdtempSync(join(tmpdir(), 'sarvo-db-'));
afterAll(() => rmSync(folder, { recursive: true }));

test.each([
  ['damaged', (file: string) => writeFileSync(file, 'no database '.repeat(1000)), 'is damaged'],
  ['foreign', (file: string) => sql(file, 'CREATE TABLE notes (text)'), 'another program'],
  [
    'newer',
    (file: string) => sql(file, `INSERT INTO migrations VALUES ('999-tomorrow.sql')`),
    'newer version',
  ],
])('a %s file is refused with the reason and left as it was', (name, prepare, reason) => {
  const file = join(folder, name);
  if (name === 'newer') openDatabase(file);
  closeDatabase();
  prepare(file);
  const before = readFileSync(file);
  expect(() => openDatabase(file)).toThrow(reason);
  expect(readFileSync(file)).toEqual(before);
});

test('each migration runs once, whatever was added before it, and tables may be rebuilt', () => {
  const migrations = mkdtempSync(join(folder, 'migrations-'));
  const add = (name: string, text: string) => writeFileSync(join(migrations, name), text);
  const file = join(folder, 'shop');
  add(
    '001-base.sql',
    'CREATE TABLE a (id INTEGER PRIMARY KEY); CREATE TABLE b (a REFERENCES a); INSERT INTO a VALUES (1)',
  );
  add('003-last.sql', 'INSERT INTO b VALUES (1)');
  openDatabase(file, migrations);
  add(
    '002-between.sql',
    'CREATE TABLE c (id INTEGER PRIMARY KEY); INSERT INTO c SELECT id FROM a; DROP TABLE a; ALTER TABLE c RENAME TO a',
  );
  openDatabase(file, migrations);
  openDatabase(file, migrations);
  expect(value('SELECT count(*) FROM b JOIN a ON a.id = b.a')).toBe(1);
  add('004-careless.sql', 'DELETE FROM a');
  expect(() => openDatabase(file, migrations)).toThrow('broken reference');
});

test('a lock of another program is waited for, and holds up no reader', async () => {
  const file = join(folder, 'shared');
  openDatabase(file);
  const other = new DatabaseSync(file);
  other.exec('BEGIN IMMEDIATE');
  const saved = whenFree(() => run(`INSERT INTO settings (key, value) VALUES ('a', '1')`));
  const started = Date.now();
  expect(value('SELECT count(*) FROM users')).toBe(0);
  expect(Date.now() - started).toBeLessThan(1000);
  other.exec('COMMIT');
  other.close();
  expect(await saved).toBe(1);
});

test('a full disk is told', async () => {
  const shop = await openTestShop();
  value('PRAGMA max_page_count = 1');
  const name = 'x'.repeat(100);
  const answers = [];
  for (let each = 0; each < 100; each++) {
    answers.push(await shop.admin('POST', '/clients', { name: name + each, address: name.repeat(4) }));
  }
  expect(answers.at(-1)).toMatchObject({
    status: 503,
    body: { message: expect.stringMatching(/disk .* is full.* Nothing was saved\./) },
  });
  expect((await shop.admin('GET', '/clients')).status).toBe(200);
});

function sql(file: string, text: string): void {
  const db = new DatabaseSync(file);
  db.exec(text);
  db.close();
}
