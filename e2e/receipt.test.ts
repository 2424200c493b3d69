import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { type KeyInput } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { type DesktopSystem, startDesktop } from './harness.ts';
import { type Printer, startPrinter } from './printer.ts';
import { type Shop, addProduct, openShop, signIn } from './shop.ts';

const OIL = '6211000000015';

let printer: Printer;
let system: DesktopSystem;
let shop: Shop;

beforeAll(async () => {
  printer = await startPrinter();
  system = await startDesktop(printer.env);
  shop = await openShop(system.baseUrl);
  await addProduct(shop, { name: 'زيت زيتون', barcode: OIL, price: 22_000, stock: 60 });
  await shop.call('POST', '/shifts/open', { startingCash: 0, currencyMode: 'SYP', currencyRate: 1 });
  await system.page.evaluateOnNewDocument(() => {
    localStorage['sarvo_kitchen_printer_settings'] = '{"deviceName":"PDF"}';
  });
});
afterAll(async () => {
  await system?.stop();
  await printer?.stop();
});

/** Sells with the shop's paper set to this width, and presses the print button. */
async function sellAndPrint(widthMm: number): Promise<void> {
  const { page } = system;
  const sees = (text: string) => page.locator(`::-p-text(${text})`).wait();
  await shop.call('PUT', '/receipt-settings', { widthMm });
  await signIn(page, { ...shop, baseUrl: new URL(page.url()).origin }, 'dashboard', 'ar');
  await page.waitForSelector('.barcode-bar-input');
  await sees('الماسح جاهز');
  for (const digit of OIL) await page.keyboard.press(digit as KeyInput);
  await page.keyboard.press('Enter');
  await sees('زيت زيتون');
  await page.keyboard.press('F9');
  await page.waitForSelector('#confirm-sale-btn:enabled');
  await page.keyboard.press('Enter');
  await page.locator('app-finished-dialog ::-p-text(طباعة الإيصال)').click();
}

const written = (file: string) => readFileSync(join(system.folder, '.sarvo/data', file), 'utf8');

test('a sale comes out of the receipt printer, on either roll', async () => {
  for (const [paper, printed] of [
    [58, '58.0'],
    [80, '72.0'],
  ] as const) {
    await sellAndPrint(paper);
    await vi.waitFor(
      () => expect(written('host.log')).toContain(`succeeded for device "PDF" (pageSize: ${printed}x`),
      { timeout: 10_000 },
    );
    expect(written('last-silent-print-debug.html')).toMatch(/زيت زيتون[^]*22,000 ل\.س[^]*شكرًا لزيارتكم/);
  }
});

test('on page paper it is shown as an invoice first', async () => {
  await sellAndPrint(148);
  const preview = await system.browser.waitForTarget(target => target.url().includes('sarvo-preview-'));
  expect(decodeURIComponent(preview.url())).toContain('فاتورة بيع #3.pdf');
  await (await preview.page())!.close();
});
