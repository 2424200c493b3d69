import { beforeAll, expect, it } from 'vitest';
import { openTestShop } from '../testing.ts';

let shop: Awaited<ReturnType<typeof openTestShop>>;
let ids: number[];
const period = 'startDate=2026-02-01&endDate=2026-02-28';
const read = async (path: string) => (await shop.admin('GET', `/reports/purchase-prices${path}`)).body;

beforeAll(async () => {
  shop = await openTestShop();
  const post = async (path: string, body: object) => {
    const answer = await shop.admin('POST', path, body);
    expect(answer.status, answer.body.message).toBe(200);
    return answer.body;
  };
  await post('/installation-setup/complete', { baseCurrency: 'USD', secondCurrency: 'SYP', appName: 'A' });
  await shop.admin('PUT', '/exchange-rate-settings', { rate: 10_000 });
  const add = (name: string) =>
    post('/products', {
      name,
      baseUnit: 'piece',
      categoryId: 1,
      costPrice: 1,
      packagings: [
        { name: 'piece', conversionFactor: 1 },
        { name: 'box', conversionFactor: 12, isDefault: true },
      ],
    });
  const [tea, salt] = [await add('Tea'), await add('Salt')];
  const { id: noor } = await post('/suppliers', { name: 'Noor' });
  const buy = (day: string, costPerItem: number, more: object = {}) =>
    post('/purchases', {
      supplierId: noor,
      currencyMode: 'USD',
      currencyRate: 1,
      discountType: 'NONE',
      paidAmount: 0,
      purchaseDate: `${day}T10:00:00`,
      items: [{ productId: tea.id, packagingId: tea.packagings[1].id, quantity: 2, costPerItem }],
      ...more,
    });
  await buy('2026-01-05', 12);
  await buy('2026-02-05', 30, { discountType: 'PERCENTAGE', discountValue: 20 });
  await buy('2026-02-20', 36);
  // A bonus of the supplier.
  await buy('2026-02-20', 0);
  const { id: wrong } = await buy('2026-02-21', 6);
  await post(`/purchases/${wrong}/cancel`, {});
  ids = [tea.id, salt.id, noor];
});

it('finds the cheapest and the last price of a base unit, after the discount', async () => {
  const { rows, suppliers, stableBase } = await read(`?${period}`);
  expect([suppliers, stableBase]).toEqual([[{ id: ids[2], name: 'Noor' }], true]);
  expect(rows).toMatchObject([
    {
      productName: 'Tea',
      refUnitName: 'box',
      refUnitFactor: 12,
      cheapestInPeriod: { unitCost: 2, supplierName: 'Noor', nativeCurrency: 'USD' },
      cheapestEver: { unitCost: 1 },
      last: { unitCost: 3 },
    },
  ]);
  const all = await read(`?${period}&purchasedOnly=false`);
  expect(all.rows.map((row: { last: unknown }) => row.last === null)).toEqual([true, false]);
});

it('lists every purchase of a product, newest first', async () => {
  const lines = await read(`/${ids[0]}/history?supplierId=${ids[2]}`);
  expect(lines).toMatchObject([
    { unitCost: 0 },
    { unitCost: 3, quantity: 2, packagingName: 'box', discounted: false },
    { unitCost: 2, discounted: true },
    { unitCost: 1 },
  ]);
  expect(await read(`/${ids[1]}/history`)).toEqual([]);
});

it('counts what a late shop bought after midnight on the day before', async () => {
  await shop.admin('PUT', '/cash-book-settings', { openHour: 8, businessDayStartHour: 3 });
  await shop.admin('POST', '/purchases', {
    currencyMode: 'USD',
    currencyRate: 1,
    discountType: 'NONE',
    paidAmount: 1,
    purchaseDate: '2026-03-01T01:00:00',
    items: [{ productId: ids[1], quantity: 1, costPerItem: 1 }],
  });
  const { rows } = await read(`?${period}`);
  const salt = rows.find((row: { productId: number }) => row.productId === ids[1]);
  expect(salt.cheapestInPeriod).toMatchObject({ unitCost: 1 });
});
