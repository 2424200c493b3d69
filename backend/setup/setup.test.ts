import { beforeEach, expect, it } from 'vitest';
import { all, insert } from '../core/db.ts';
import { openTestShop } from '../testing.ts';

let shop: Awaited<ReturnType<typeof openTestShop>>;
beforeEach(async () => {
  shop = await openTestShop();
});

const complete = (baseCurrency: string, secondCurrency?: string) =>
  shop.admin('POST', '/installation-setup/complete', {
    baseCurrency,
    appName: ' Corner shop ',
    phone: '011 123',
    address: '',
    secondCurrency,
  });

it('sets a shop up once; its base currency is permanent', async () => {
  expect((await shop.admin('GET', '/installation-setup')).body).toMatchObject({
    completed: false,
    appName: '',
  });
  expect((await complete('SYP', 'SYP')).status).toBe(400);
  expect((await shop.admin('GET', '/installation-setup')).body.completed).toBe(false);

  await complete('SYP', 'USD');
  await shop.admin('PUT', '/installation-setup/onboarding', { step: 'products' });
  expect((await complete('SYP', 'USD')).status).toBe(200);
  expect((await shop.admin('GET', '/installation-setup')).body).toMatchObject({
    completed: true,
    appName: 'Corner shop',
    phone: '011 123',
    baseCurrency: 'SYP',
    secondCurrency: 'USD',
    rateUnitCurrency: 'USD',
    onboardingStep: 'products',
  });
  expect(await complete('USD', 'SYP')).toMatchObject({ status: 409, body: { message: /SYP/ } });

  await shop.admin('PUT', '/installation-setup/onboarding', { step: 'done' });
  expect((await shop.admin('GET', '/installation-setup')).body).not.toHaveProperty('onboardingStep');
  expect((await shop.app.inject('/api/installation-setup')).json()).toEqual({
    completed: true,
    appName: 'Corner shop',
    accountExists: true,
    baseCurrency: 'SYP',
    secondCurrency: 'USD',
    rateUnitCurrency: 'USD',
  });
});

it('keeps every rate that was in force', async () => {
  await complete('USD', 'SYP');
  expect((await shop.admin('GET', '/exchange-rate-settings')).body).toEqual({
    source: 'NONE',
    rateUnit: 'USD',
  });
  await shop.admin('PUT', '/exchange-rate-settings', { rate: 14000 });
  await shop.admin('PUT', '/exchange-rate-settings', { rate: 15000 });
  await shop.admin('POST', '/currencies', { code: 'jod', rate: 0.71 });
  await shop.admin('PUT', '/currencies/JOD/rate', { rate: 0.7 });

  expect((await shop.admin('GET', '/exchange-rate-settings')).body).toMatchObject({
    rate: 15000,
    source: 'SETTING',
  });
  expect((await shop.admin('GET', '/currencies')).body).toEqual({
    baseCurrency: 'USD',
    secondCurrency: 'SYP',
    rateUnit: 'USD',
    extra: [{ code: 'JOD', rate: 0.7, rateUnit: 'JOD' }],
    decimals: {},
  });
  expect(all('SELECT code, rate FROM rates ORDER BY id').map(row => Object.values(row as object))).toEqual([
    ['SYP', 14000],
    ['SYP', 15000],
    ['JOD', 0.71],
    ['JOD', 0.7],
  ]);

  insert(`INSERT INTO cash_boxes (currency, amount, value) VALUES ('JOD', 5, 7)`);
  expect((await shop.admin('DELETE', '/currencies/JOD')).status).toBe(409);
  expect((await shop.admin('DELETE', '/currencies/SYP')).status).toBe(200);
  expect((await shop.admin('GET', '/currencies')).body).toMatchObject({ secondCurrency: 'JOD', extra: [] });
});

it('moves past postings to the business day that new hours put them on', async () => {
  const post = (at: string, dateOnly = 0) =>
    insert(
      `INSERT INTO postings (at, date_only, business_date, source_type, source_id, user_id, created_at)
       VALUES (:at, :dateOnly, substr(:at, 1, 10), 'TEST', 1, 1, :at)`,
      { at, dateOnly },
    );
  post('2026-03-01T01:59:59');
  post('2026-03-01T02:00:00');
  post('2026-03-01T00:00:00', 1);
  const days = () =>
    all<{ day: string }>('SELECT business_date AS day FROM postings ORDER BY id').map(row => row.day);

  const hours = { businessDayStartHour: 2, openHour: 9 };
  expect((await shop.admin('PUT', '/cash-book-settings', hours)).body).toEqual(hours);
  expect(days()).toEqual(['2026-02-28', '2026-03-01', '2026-03-01']);
  await shop.admin('PUT', '/cash-book-settings', { ...hours, openHour: null });
  expect(days()).toEqual(['2026-03-01', '2026-03-01', '2026-03-01']);
});

it('keeps what a partial change of settings leaves out', async () => {
  const logo = `data:image/png;base64,${'A'.repeat(409_600)}`;
  const change = async (path: string, body: object) => (await shop.admin('PUT', path, body)).body;
  expect(await change('/receipt-settings', { widthMm: 58, logo })).toEqual({ widthMm: 58, logo });
  expect(await change('/receipt-settings', { widthMm: 210, printWithoutPreview: true })).toEqual({
    widthMm: 210,
    printWithoutPreview: true,
    logo,
  });
  expect(await change('/receipt-settings', { widthMm: 210, logo: '' })).toMatchObject({ logo: null });

  await change('/rounding-settings', { caps: { SYP: 500 } });
  expect(await change('/rounding-settings', { capUsd: 0.5, capSyp: 0 })).toEqual({
    capUsd: 0.5,
    capSyp: 0,
    caps: { SYP: 500 },
  });
});

it.each([
  ['a rate of 0', 'PUT', '/exchange-rate-settings', { rate: 0 }, 400],
  ['a rate in a shop with one currency', 'PUT', '/exchange-rate-settings', { rate: 5 }, 400],
  ['a rate that is text', 'POST', '/currencies', { code: 'EUR', rate: '5' }, 400],
  ['an unknown currency', 'POST', '/currencies', { code: 'XXX', rate: 5 }, 400],
  ['a rate of no currency of the shop', 'PUT', '/currencies/EUR/rate', { rate: 5 }, 404],
  [
    'an hour that does not exist',
    'PUT',
    '/cash-book-settings',
    { businessDayStartHour: 24, openHour: 8 },
    400,
  ],
  ['a logo from another address', 'PUT', '/receipt-settings', { widthMm: 80, logo: 'https://x/y.png' }, 400],
  ['a paper width that no printer has', 'PUT', '/receipt-settings', { widthMm: 70 }, 400],
  [
    'a shop without a name',
    'POST',
    '/installation-setup/complete',
    { baseCurrency: 'USD', appName: ' ' },
    400,
  ],
] as const)('refuses %s', async (_name, method, path, body, status) => {
  expect(await shop.admin(method, path, body)).toMatchObject({
    status,
    body: { message: expect.stringMatching(/\.$/) },
  });
  expect(shop.problems).toEqual([]);
});

it('knows whether the shop has chosen how it sells', async () => {
  const read = async () => (await shop.admin('GET', '/quick-sale-settings')).body;
  expect(await read()).toEqual({ enabled: true, isChosen: false });
  await shop.admin('PUT', '/quick-sale-settings', { enabled: false });
  expect(await read()).toEqual({ enabled: false, isChosen: true });
});
