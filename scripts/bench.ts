import { copyFileSync, existsSync, mkdirSync, mkdtempSync, renameSync, rmSync } from 'node:fs';
import { homedir, tmpdir } from 'node:os';
import { join } from 'node:path';
import { closeDatabase, openDatabase } from '../backend/core/db.ts';
import { measureAllProducts } from './bench/all-products.ts';
import { measureBusyDay } from './bench/busy-day.ts';
import { measureCafe } from './bench/cafe.ts';
import { print, time } from './bench/measure.ts';
import { measurePurchaseEditor } from './bench/purchase-editor.ts';
import { measureServer } from './bench/server.ts';
import { measureStart } from './bench/start.ts';
import { measureStocktake } from './bench/stocktake.ts';
import { measureTill } from './bench/till.ts';
import { fillShop } from './shop/fill.ts';

const folder = join(homedir(), '.sarvo', 'bench');
const bigShop = join(folder, 'big-shop.sqlite');

if (!existsSync(bigShop)) {
  console.log('· Filling a shop with 20,000 products and 200,000 sales (once, about three minutes)');
  mkdirSync(folder, { recursive: true });
  rmSync(`${bigShop}.new`, { force: true });
  openDatabase(`${bigShop}.new`);
  await fillShop({ products: 20_000, clients: 5000, days: 730, salesPerDay: 274 }, text =>
    console.log(`  ${text}`),
  );
  closeDatabase();
  renameSync(`${bigShop}.new`, bigShop);
}

const scratch = mkdtempSync(join(tmpdir(), 'sarvo-bench-'));
const database = join(scratch, 'shop.sqlite');
copyFileSync(bigShop, database);
try {
  const start = await measureStart();
  const opening = await time(3, () => openDatabase(database));
  const server = await measureServer();
  closeDatabase();
  const till = await measureTill(database);
  const purchases = await measurePurchaseEditor(database);
  const stocktake = await measureStocktake(database);
  const allProducts = await measureAllProducts(database);
  const busyDay = await measureBusyDay(database);
  const cafe = await measureCafe(join(scratch, 'cafe.sqlite'));
  console.log('\nBig shop');
  const quick = print([
    ...start,
    { what: 'Opening the database', value: opening, unit: 'ms' },
    ...server,
    ...till,
    ...purchases,
    ...stocktake,
    ...allProducts,
    ...busyDay,
    ...cafe,
  ]);
  process.exitCode = quick ? 0 : 1;
} finally {
  rmSync(scratch, { recursive: true, force: true });
}
