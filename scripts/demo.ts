import { existsSync, mkdirSync, renameSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { closeDatabase, openDatabase } from '../backend/core/db.ts';
import { demoFolder } from '../host/settings/folders.ts';
import { OWNER, fillShop } from './shop/fill.ts';

const folder = demoFolder();
const file = join(folder, 'sarvo_db.sqlite');

if (!existsSync(file)) {
  console.log('· Filling a shop with a year of trade (once, about a minute)');
  mkdirSync(folder, { recursive: true });
  const unfinished = `${file}.new`;
  rmSync(unfinished, { force: true });
  openDatabase(unfinished);
  await fillShop({ products: 3000, clients: 400, days: 365, salesPerDay: 60 }, text =>
    console.log(`  ${text}`),
  );
  closeDatabase();
  renameSync(unfinished, file);
}
console.log(`· Sign in as “${OWNER.username}” with the password “${OWNER.password}”`);

process.env.SARVO_DATA_DIR = folder;
await import('../host/main.ts');
