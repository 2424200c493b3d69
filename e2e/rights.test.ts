import { setTimeout as sleep } from 'node:timers/promises';
import { type Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { PERMISSIONS, type PermissionKey } from '../domain/permissions.ts';
import { FEATURE_KEYS } from '../web/core/config/features.ts';
import { type RunningSystem, startHosted } from './harness.ts';
import { type Shop, configure, openShop, signIn } from './shop.ts';

let system: RunningSystem;
let shop: Shop;
let refused: string[] = [];
let asked: Set<string> = new Set();

/** What each right opens; the rest belongs to a page that another right opens. */
const pages: Partial<Record<PermissionKey | 'NONE', string[]>> = {
  NONE: ['appointments'],
  PAGE_DASHBOARD: ['dashboard'],
  DASHBOARD_TODAY_PERFORMANCE: ['dashboard'],
  DASHBOARD_CASH_DRAWER: ['dashboard'],
  DASHBOARD_SAFE_BALANCE: ['dashboard'],
  ADD_SALE: ['dashboard'],
  PAGE_QUICK_SALE: ['table-orders'],
  PAGE_TABLE_ORDERS: ['table-orders'],
  PAGE_TRANSACTIONS: ['transactions'],
  PAGE_QUOTATIONS: ['quotations'],
  PAGE_PRICE_LISTS: ['price-lists'],
  PAGE_PRODUCTS: ['products', 'services'],
  PAGE_CATEGORIES: ['categories'],
  PAGE_STOCK_RECONCILIATION: ['stock-reconciliation'],
  PAGE_ITEM_LEDGER: ['item-ledger'],
  PAGE_MANUFACTURING: ['manufacturing'],
  PAGE_CLIENTS: ['clients'],
  PAGE_PAYMENTS: ['payments'],
  PAGE_ACCOUNT_STATEMENT: ['account-statement'],
  PAGE_PURCHASES: ['purchases'],
  PAGE_SUPPLIERS: ['suppliers'],
  PAGE_CONSIGNMENT: ['consignment'],
  PAGE_REPORTS: ['reports'],
  REPORT_PURCHASE_PRICES: ['reports/purchase-prices'],
  PAGE_ACCOUNTING: ['accounting-ledger'],
  PAGE_EXPENSES: ['expenses', 'withdrawals'],
  PAGE_CURRENCY_EXCHANGE: ['currency-exchanges'],
  PAGE_CASH_BOOK: ['cash-book'],
  PAGE_SHIFTS: ['shifts'],
  PAGE_SUBSCRIPTIONS: ['gym', 'gym/check-in', 'gym/members', 'gym/plans'],
  PAGE_WORKERS: ['workers'],
  PAGE_REPAIR: ['repair-tickets'],
};

beforeAll(async () => {
  system = await startHosted();
  shop = await openShop(system.baseUrl);
  await shop.call('POST', '/admin/users', { username: 'till', password: 'secret1' });
});
afterAll(() => system?.stop());

test('each right alone opens its pages, and they ask for nothing that it doesn’t allow', async () => {
  const users = await shop.call<{ id: number; username: string }[]>('GET', '/admin/users');
  const { id } = users.find(({ username }) => username === 'till')!;
  for (const [right, paths] of Object.entries(pages)) {
    const granted = PERMISSIONS.filter(({ key }) => key === right);
    await shop.call('PUT', `/admin/users/${id}/permissions`, { permissionIds: granted.map(({ id }) => id) });
    const session = await shop.call<Shop['session']>('POST', '/auth/login', {
      username: 'till',
      password: 'secret1',
    });
    const page = await newPage();
    for (const path of paths) {
      refused = [];
      asked = new Set();
      await signIn(page, { ...shop, session }, path, 'en');
      await sleep(900);
      console.log(right, path, await page.evaluate('location.hash'), [...asked].sort().join(', '));
      expect([right, path, refused]).toEqual([right, path, []]);
    }
    await page.close();
  }
}, 300_000);

/** With nothing left of the user before, and all that a build can have. */
async function newPage(): Promise<Page> {
  const page = await system.browser.newPage();
  await page.goto(system.baseUrl);
  await page.evaluate('localStorage.clear()');
  await configure(page, 'grocery', Object.fromEntries(FEATURE_KEYS.map(key => [key, true])));
  page.on('response', answer => {
    const { pathname } = new URL(answer.url());
    if (!pathname.startsWith('/api/')) return;
    const call = `${answer.request().method()} ${pathname.slice(4)}`;
    asked.add(call);
    if (answer.status() === 403) refused.push(call);
  });
  return page;
}
