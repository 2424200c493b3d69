import { beforeEach, describe, expect, it } from 'vitest';
import type { Purchase, PurchaseRequest } from '../../domain/records/purchase.ts';
import { findDifferences, findUnexplainedBalances } from '../books/proof.ts';
import { one, value } from '../core/db.ts';
import { openTestShop } from '../testing.ts';

let shop: Awaited<ReturnType<typeof openTestShop>>;
let supplier: number;
let rice: Item;
let tea: Item;

interface Item {
  productId: number;
  packagingId: number;
  box: number;
}

beforeEach(async () => {
  shop = await openTestShop();
  await shop.admin('POST', '/installation-setup/complete', {
    ...{ baseCurrency: 'USD', secondCurrency: 'SYP', appName: 'A', phone: '', address: '' },
  });
  await shop.admin('PUT', '/exchange-rate-settings', { rate: 10_000 });
  supplier = (await shop.admin('POST', '/suppliers', { name: 'Hadi' })).body.id;
  rice = await product('Rice');
  tea = await product('Tea', { pricingCurrency: 'SYP' });
});

async function product(name: string, more = {}): Promise<Item> {
  const { status, body } = await shop.admin('POST', '/products', {
    ...{ name, baseUnit: 'piece', categoryId: 1 },
    packagings: [
      { name: 'piece', conversionFactor: 1, isDefault: true },
      { name: 'box', conversionFactor: 12 },
    ],
    ...more,
  });
  expect(status, JSON.stringify(body)).toBe(200);
  return { productId: body.id, packagingId: body.packagings[0].id, box: body.packagings[1].id };
}

const order = (items: object[], more: object = {}): PurchaseRequest => ({
  ...{ currencyMode: 'USD', currencyRate: 1, discountType: 'NONE', supplierId: supplier },
  items: items as PurchaseRequest['items'],
  ...more,
});
async function buy(items: object[], more: object = {}): Promise<Purchase> {
  const { status, body } = await shop.admin('POST', '/purchases', order(items, more));
  expect(status, JSON.stringify(body)).toBe(200);
  return body;
}
const of = ({ productId, packagingId }: Item, quantity: number, costPerItem: number, more: object = {}) => ({
  ...{ productId, packagingId, quantity, costPerItem },
  ...more,
});
const text = (customName: string, costPerItem: number) => ({
  ...{ productId: null, quantity: 1 },
  ...{ customName, costPerItem },
});
const read = async (path: string) => (await shop.admin('GET', path)).body;
const shelf = ({ productId }: Item) =>
  one('SELECT quantity, stock_value AS value, cost_price AS cost FROM products WHERE id = :productId', {
    productId,
  });
const balance = async () => (await read(`/suppliers/${supplier}`)).balance;
const cash = () => value<number>('SELECT coalesce(round(sum(value), 6), 0) FROM cash_boxes');
const account = (code: string) =>
  value<number>('SELECT round(coalesce(sum(amount), 0), 6) FROM posting_lines WHERE account = :code', {
    code,
  });
function expectSoundBooks() {
  expect(findDifferences()).toEqual([]);
  expect(findUnexplainedBalances()).toEqual([]);
  expect(shop.problems).toEqual([]);
}

describe('a purchase', () => {
  it('takes goods in at what they really cost, and owes the supplier the rest', async () => {
    const purchase = await buy([of(rice, 100, 8), text('Unloading', 200)], {
      ...{ discountType: 'FIXED', discountValue: 100, paidAmount: 400 },
      extraCosts: [{ label: 'Shipping', amount: 90 }],
    });
    expect(purchase).toMatchObject({
      ...{ totalAmount: 900, baseAmount: 900, discountAmount: 100, roundingAmount: 0, editable: true },
      ...{ paidAmount: 400, paidAmountDisplayTotal: 400, paymentStatus: 'PARTIAL', supplierName: 'Hadi' },
      ...{ extraCosts: [{ label: 'Shipping', amount: 90 }], extraCostsAmountDisplay: 90 },
      ...{ supplierBalanceBefore: 0, supplierBalanceAfter: 500, returnIds: [], writeOffs: [] },
      items: [
        {
          productName: 'Rice',
          quantity: 100,
          landedCostPerItem: 8.1,
          totalCost: 800,
          packaging: { name: 'piece' },
        },
        { customName: 'Unloading', landedCostPerItem: null, productId: null },
      ],
    });
    expect(shelf(rice)).toEqual({ quantity: 100, value: 810, cost: 8.1 });
    expect([cash(), await balance(), account('5250'), account('5150')]).toEqual([-490, 500, 180, 0]);
    expect(await read('/purchases?startDate=2999-01-01')).toMatchObject({ totalElements: 0 });
    expect((await read('/purchases')).content).toEqual([purchase]);
    expect(await read(`/purchases/unpaid?supplierId=${supplier}`)).toEqual([purchase]);
    expect(await read('/purchases/total-amount?displayCurrency=SYP&todaysRate=10000')).toBe(9_000_000);
    expectSoundBooks();
  });

  it('keeps the cost of goods in the currency that they are priced in', async () => {
    const { packagingId: piece } = tea;
    await buy([
      of(tea, 10, 1.2, { packagingId: tea.box, costPerItemNative: 12_000, sellingPriceOverride: 0.2 }),
    ]);
    expect(shelf(tea)).toEqual({ quantity: 120, value: 12, cost: 1000 });
    await buy([
      of(tea, 120, 0.2, { costPerItemNative: 2000, expiryDate: '2030-01-01', sellingPriceOverride: 0.3 }),
    ]);
    expect(shelf(tea)).toEqual({ quantity: 240, value: 36, cost: 1500 });
    expect(one('SELECT price, currency FROM prices WHERE packaging_id = :piece', { piece })).toEqual({
      ...{ price: 3000, currency: 'SYP' },
    });
    expectSoundBooks();
  });

  it.each([
    ['part of it', 70, 30, 'PAID', 0],
    ['all of it', 0, 150, 'PAID', 50],
    ['none of it when it is paid', undefined, 30, 'PAID', 30],
  ])('is settled from the supplier’s credit: %s', async (_name, paidAmount, credit, status, left) => {
    await shop.admin('POST', '/payments', {
      ...{ totalAmount: credit, currencyMode: 'USD', currencyRate: 1, type: 'OUT', supplierId: supplier },
    });
    expect(await buy([of(rice, 10, 10)], { paidAmount })).toMatchObject({ paymentStatus: status });
    expect(await read(`/payments/supplier/${supplier}/available-credit`)).toBe(left);
    expectSoundBooks();
  });

  it('charges a round figure, in the currency it was made in', async () => {
    const purchase = await buy([of(rice, 3, 1.1111)], {
      ...{ currencyMode: 'SYP', currencyRate: 10_000, amountToPay: 33_000 },
    });
    expect(purchase).toMatchObject({ totalAmount: 33_000, baseAmount: 3.3, roundingAmount: -0.0333 });
    expect(account('5150')).toBe(-0.0333);
    expectSoundBooks();
  });

  it.each([
    ['nothing', [], {}],
    ['a line without a name', [{ ...text(' ', 5) }], {}],
    ['a debt to nobody', [text('Ink', 5)], { supplierId: null, paidAmount: 1 }],
    ['extra costs of no goods', [text('Ink', 5)], { extraCosts: [{ label: 'Taxi', amount: 1 }] }],
    ['a day to come', [text('Ink', 5)], { purchaseDate: '2999-01-01T10:00:00' }],
  ])('refuses %s', async (_name, items, more) => {
    const { status, body } = await shop.admin('POST', '/purchases', order(items, more));
    expect([status, body.message.length > 10]).toEqual([400, true]);
    expect((await read('/purchases')).totalElements).toBe(0);
    expectSoundBooks();
  });
});
