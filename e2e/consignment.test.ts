import { type Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type RunningSystem, startHosted } from './harness.ts';
import { onPage } from './page.ts';
import { type Shop, addProduct, openShop, signIn } from './shop.ts';

let system: RunningSystem;
let page: Page;
let shop: Shop;
let honey: number;
let supplier: number;

beforeAll(async () => {
  system = await startHosted();
  ({ page } = system);
  shop = await openShop(system.baseUrl);
  honey = (await addProduct(shop, { name: 'Honey', price: 80_000 })).id;
  supplier = (await shop.call<{ id: number }>('POST', '/suppliers', { name: 'Hadi' })).id;
  await signIn(page, shop, 'consignment', 'en');
});
afterAll(() => system?.stop());

const { see, gone, click, type, press, fill } = onPage(() => page);

test('a lot is taken in, sold, partly returned and settled', async () => {
  await click('::-p-text(New Lot)');
  await page.locator('app-consignment-lot-modal select option:nth-child(2)').wait();
  await click('button[form=lot]');
  await see('Required');
  await page.select('app-consignment-lot-modal select', String(supplier));
  await fill('app-consignment-terms input', '10');
  await click('app-product-picker input');
  await type('hon');
  await press('Enter');
  await page.waitForSelector('[data-quantity]:focus');
  await type('10');
  await press('Enter');
  await gone('app-consignment-lot-modal');
  await see('Consignment lot recorded.');
  await see('0%');

  const sale = await shop.call<{ id: number; items: { id: number }[] }>('POST', '/sales', {
    currencyMode: 'SYP',
    currencyRate: 1,
    discountType: 'NONE',
    paidAmount: 480_000,
    items: [{ productId: honey, quantity: 6, unitPrice: 80_000 }],
  });
  await shop.call('POST', `/sales/${sale.id}/return`, {
    items: [{ saleItemId: sale.items[0]!.id, quantity: 1 }],
  });

  await click('td.actions ::-p-text(Settle)');
  await see('SYP 360,000');
  await click('::-p-text(Add expense)');
  await fill('.expense input', '15000');
  await see('SYP 345,000');
  await click('button[form=settlement]');
  await see('Settlement finalized and posted.');
  await see('No consignment lots yet');
  const { balance } = await shop.call<{ balance: number }>('GET', `/suppliers/${supplier}`);
  expect(balance).toBe(345_000);
});
