import { type HTTPRequest, type Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type RunningSystem, startHosted } from './harness.ts';

const SERVER = 'http://192.168.77.20:8081';

let shop: RunningSystem;
/** What the phone finds at the address of the shop's computer. */
let server: 'off' | 'old' | 'on' = 'off';

beforeAll(async () => {
  shop = await startHosted();
});
afterAll(() => shop?.stop());

/** The phone app: its shell around the same screens, on the shop's Wi-Fi. */
async function openPhone(): Promise<Page> {
  const page = await shop.browser.newPage();
  await page.setViewport({ width: 390, height: 844, isMobile: true, hasTouch: true });
  await page.evaluateOnNewDocument(() => {
    const addresses = [{ ip: '192.168.77.5', iface: 'wlan0' }];
    Object.assign(globalThis, {
      Capacitor: {
        getPlatform: () => 'android',
        Plugins: { LocalNetwork: { getLocalAddresses: async () => ({ addresses }) } },
      },
    });
    localStorage.setItem('language', 'en');
  });
  await page.setRequestInterception(true);
  page.on('request', request => void answer(request).catch(() => {}));
  await page.goto(shop.baseUrl);
  return page;
}

async function answer(request: HTTPRequest): Promise<void> {
  const url = request.url();
  if (!url.startsWith('http://192.168.')) return request.continue();
  if (!url.startsWith(SERVER) || server === 'off') return request.abort('addressunreachable');
  const headers = { 'Access-Control-Allow-Origin': '*', 'Access-Control-Allow-Headers': '*, Authorization' };
  if (server === 'old') return request.respond({ headers, body: '{"reachable":true}' });
  const { 'content-type': type = '', authorization = '' } = request.headers();
  const real = await fetch(url.replace(SERVER, shop.baseUrl), {
    method: request.method(),
    headers: { 'content-type': type, ...(authorization && { authorization }) },
    body: request.postData(),
  });
  const body = Buffer.from(await real.arrayBuffer());
  return request.respond({ status: real.status, headers, contentType: 'application/json', body });
}

const press = (page: Page, name: string) => page.locator(`::-p-aria(${name}[role="button"])`).click();
const sees = (page: Page, text: string) => page.locator(`::-p-text(${text})`).wait();

test('a phone finds the shop’s computer, joins it, and asks again when it is gone', async () => {
  const phone = await openPhone();
  await sees(phone, 'Connect this phone to your shop');
  await press(phone, 'Shop computer On the same Wi-Fi as this phone');

  await phone.type('input[placeholder="192.168.1.20"]', '192.168.77.99');
  await press(phone, 'Test connection');
  await sees(phone, 'Could not reach that computer.');

  server = 'old';
  await press(phone, 'Find my computer');
  await sees(phone, 'The shop computer is running an older Sarvo');

  server = 'on';
  await press(phone, 'Find my computer');
  await sees(phone, 'Connected. Save to continue.');
  await press(phone, 'Save and continue');
  await phone.waitForSelector('input[name=username]');
  await phone.type('input[name=username]', 'owner');
  await phone.type('input[name=password]', 'secret');
  await phone.keyboard.press('Enter');
  await phone.waitForFunction(() => location.hash.startsWith('#/dashboard'));

  server = 'off';
  await phone.reload();
  await sees(phone, 'Could not reach that computer.');
  const address = await phone.$eval('input[placeholder="192.168.1.20"]', field => field.value);
  expect(address).toBe('192.168.77.20');
});
