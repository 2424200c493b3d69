import { setTimeout as sleep } from 'node:timers/promises';
import { type CDPSession, type Page } from 'puppeteer-core';
import { startHosted } from '../../e2e/harness.ts';
import { type Shop, signIn } from '../../e2e/shop.ts';
import type { LookupProduct } from '../../domain/records/product.ts';
import { OWNER } from '../shop/fill.ts';
import type { Figure } from './measure.ts';

const SCANS = 12;
const WORD = 'زيت نباتي';

/** The sale screen in a real browser, as a cashier feels it. */
export async function measureTill(database: string): Promise<Figure[]> {
  const system = await startHosted({ SARVO_DB_FILE: database });
  try {
    const { session, codes } = await signedIn(system.baseUrl);
    const open = async (page: Page): Promise<Till> => {
      await signIn(page, { baseUrl: system.baseUrl, session } as Shop, 'dashboard', 'ar');
      await page.waitForSelector('.barcode-bar-input');
      await sleep(3000);
      await page.evaluate(watchScans);
      const devtools = await page.createCDPSession();
      await devtools.send('Performance.enable');
      return { page, devtools };
    };
    const quiet = await open(system.page);
    const busy = await open(await system.browser.newPage());
    for (const code of codes.splice(0, 100 - SCANS)) await scan(busy, code);

    // In turns, so that whatever else the machine does slows both.
    const [first, hundredth]: [number[], number[]] = [[], []];
    for (const code of codes.splice(0, SCANS)) {
      first.push(await scan(quiet, code));
      hundredth.push(await scan(busy, code));
    }
    const shown = (await busy.page.evaluate(() => scanTimes)).slice(-SCANS);

    return [
      { what: 'A scan, until a cart of 100 lines shows it', value: median(shown), unit: 'ms', most: 50 },
      {
        what: 'The hundredth line over one of the first',
        value: median(hundredth) / median(first),
        unit: '×',
        most: 1.25,
      },
      { what: 'The slowest key of a product search', value: await slowestKey(busy), unit: 'ms', most: 16.7 },
    ];
  } finally {
    await system.stop();
  }
}

interface Till {
  page: Page;
  devtools: CDPSession;
}

async function scan({ page, devtools }: Till, code: string): Promise<number> {
  await page.bringToFront();
  await page.$eval('.barcode-bar-input', (field, code) => ((field as { value: string }).value = code), code);
  await sleep(100);
  return workOf(devtools, () => page.keyboard.press('Enter'));
}

async function slowestKey({ page, devtools }: Till): Promise<number> {
  await page.keyboard.press('F2');
  await page.waitForSelector('app-product-list input');
  const times = [...WORD].map((): number[] => []);
  for (let round = 0; round < 5; round++) {
    for (const [at, key] of [...WORD].entries()) {
      times[at]!.push(await workOf(devtools, () => page.keyboard.sendCharacter(key)));
    }
    for (let at = 0; at < WORD.length; at++) await page.keyboard.press('Backspace');
    await sleep(100);
  }
  return Math.max(...times.map(median));
}

async function signedIn(baseUrl: string) {
  const call = async <Answer>(path: string, init: RequestInit) =>
    (await (await fetch(`${baseUrl}/api${path}`, init)).json()) as Answer;
  const headers = { 'Content-Type': 'application/json' };
  const session = await call<Shop['session']>('/auth/login', {
    method: 'POST',
    headers,
    body: JSON.stringify(OWNER),
  });
  const authorized = { headers: { Authorization: `Bearer ${session.token}` } };
  const products = await call<LookupProduct[]>('/products/lookup', authorized);
  const codes = products.flatMap(({ barcode, quantityInStock }) =>
    barcode && quantityInStock > 1 ? [barcode] : [],
  );
  return { session, codes };
}

/** What the page's main thread does because of something, in milliseconds. */
async function workOf(devtools: CDPSession, action: () => Promise<unknown>): Promise<number> {
  const before = await busyTime(devtools);
  await action();
  await sleep(60);
  const work = (await busyTime(devtools)) - before;
  await sleep(60);
  return work;
}

async function busyTime(devtools: CDPSession): Promise<number> {
  const { metrics } = await devtools.send('Performance.getMetrics');
  return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
}

const median = (values: number[]): number => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!;

/** Runs in the page: notes how long after a scan's Enter the changed cart was drawn. */
function watchScans(): void {
  globalThis.scanTimes = [];
  document.addEventListener(
    'keydown',
    ({ key, timeStamp }) => {
      if (key !== 'Enter') return;
      const cart = new MutationObserver(() => {
        cart.disconnect();
        requestAnimationFrame(() => setTimeout(() => scanTimes.push(performance.now() - timeStamp)));
      });
      cart.observe(document.querySelector('app-cart-grid'), {
        childList: true,
        subtree: true,
        characterData: true,
      });
    },
    { capture: true },
  );
}

declare global {
  var scanTimes: number[];
}
declare const document: {
  addEventListener(
    type: string,
    listener: (event: { key: string; timeStamp: number }) => void,
    options: object,
  ): void;
  querySelector(selector: string): unknown;
};
declare const requestAnimationFrame: (action: () => void) => void;
declare const MutationObserver: new (action: () => void) => {
  observe(target: unknown, options: object): void;
  disconnect(): void;
};
