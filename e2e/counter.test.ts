import { type ChildProcess, spawn } from 'node:child_process';
import { appendFileSync, readFileSync } from 'node:fs';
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
    for (const use of ['kitchen_printer', 'label_print'])
      localStorage[`sarvo_${use}_settings`] = '{"deviceName":"PDF"}';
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

test('a sale comes out of the receipt printer, on either roll', async () => {
  for (const [paper, printed] of [
    [58, 58],
    [80, 72],
  ] as const) {
    await sellAndPrint(paper);
    const [[width] = [], ...more] = await printer.printed('إيصال');
    expect(width).toBeCloseTo(printed, 0);
    expect(more).toEqual([]);
    const copy = readFileSync(join(system.folder, '.sarvo/data/last-silent-print-debug.html'), 'utf8');
    expect(copy).toMatch(/زيت زيتون[^]*22,000 ل\.س[^]*شكراً لزيارتكم/);
  }
});

test('on page paper it is shown as an invoice first', async () => {
  await sellAndPrint(148);
  const preview = await system.browser.waitForTarget(target => target.url().includes('sarvo-preview-'));
  expect(decodeURIComponent(preview.url())).toContain('فاتورة بيع #3.pdf');
  await (await preview.page())!.close();
});

test('as many labels come as were typed', async () => {
  const { page } = system;
  await page.evaluate(() => (location.hash = '#/products'));
  await page.locator('[data-help=product-actions]').click();
  await page.locator('::-p-text(طباعة الباركود)').click();
  await page.locator('app-print-barcodes-modal li input').fill('3');
  await page.keyboard.press('Enter');
  const pages = await printer.printed('Barcode Labels');
  expect(pages.map(sides => sides.map(Math.round))).toEqual(Array(3).fill([40, 30]));
  await page.keyboard.press('Escape');
});

test('what is sold by weight is put on the scale, until its cable is pulled', async () => {
  const { page, folder } = system;
  const sees = (text: string) => page.locator(`::-p-text(${text})`).wait();
  const [comPort, scale] = [join(folder, 'port'), join(folder, 'scale')];
  const ends = [comPort, scale].map(end => `pty,raw,echo=0,link=${end}`);
  const cable: ChildProcess = spawn('socat', ends);
  await addProduct(shop, { name: 'جبنة عكاوي', baseUnit: 'kg', weighed: true, price: 80_000, stock: 5 });
  await page.evaluateOnNewDocument(comPort => {
    localStorage['sarvo_scale_connection_settings'] = JSON.stringify({ enabled: true, comPort });
  }, comPort);
  await signIn(page, { ...shop, baseUrl: new URL(page.url()).origin }, 'dashboard', 'ar');

  async function pick(): Promise<void> {
    await page.locator('.barcode-bar-input').fill('عكاوي');
    await page.locator('.barcode-bar ::-p-text(جبنة عكاوي)').click();
  }
  const quantity = () => page.$eval('app-weighing-dialog input', field => field.value);
  await pick();
  await sees('بانتظار الوزن');
  appendFileSync(scale, 'US,GS,+001.100kg\r\n');
  await sees('يستقر');
  expect(await quantity()).toBe('');
  appendFileSync(scale, 'ST,GS,+001.250kg\r\n');
  await vi.waitFor(async () => expect(await quantity()).toBe('1.25'));
  await page.keyboard.press('Enter');
  await sees('جبنة عكاوي — 1.25 كغ');

  await pick();
  await sees('بانتظار الوزن');
  cable.kill();
  await sees('الميزان غير متصل');
  await page.keyboard.type('0.5', { delay: 100 });
  await page.keyboard.press('Enter');
  await sees('جبنة عكاوي — 1.75 كغ');
});

declare const location: { hash: string };
