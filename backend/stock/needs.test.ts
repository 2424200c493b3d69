import { beforeAll, expect, it } from 'vitest';
import type { Product } from '../../domain/records/product.ts';
import { findDifferences } from '../books/proof.ts';
import { openTestShop } from '../testing.ts';
import { type SoldLine, checkStock, needsOf } from './needs.ts';

let ids: Record<'milk' | 'coffee' | 'latte' | 'haircut', number>;
let carton: number;
let shop: Awaited<ReturnType<typeof openTestShop>>;

beforeAll(async () => {
  shop = await openTestShop();
  const add = async (name: string, more: object): Promise<Product> =>
    (await shop.admin('POST', '/products', { name, categoryId: 1, ...more })).body;
  const milk = await add('Milk', {
    openingQuantity: 10,
    baseUnit: 'liter',
    packagings: [
      { name: 'liter', conversionFactor: 1 },
      { name: 'carton', conversionFactor: 6, barcode: '66', isDefault: true },
    ],
  });
  const coffee = await add('Coffee', { costPrice: 3, trackStock: false });
  const latte = await add('Latte', {
    recipeYield: 2,
    ingredients: [
      { ingredientProductId: milk.id, quantity: 1 },
      { ingredientProductId: coffee.id, quantity: 0.2 },
    ],
  });
  const haircut = await add('Haircut', { costPrice: 1.5, trackStock: false });
  ids = { milk: milk.id, coffee: coffee.id, latte: latte.id, haircut: haircut.id };
  carton = milk.packagings[1]!.id;
});

const refusalOf = (lines: SoldLine[]) => {
  try {
    checkStock(needsOf(lines));
  } catch (error) {
    return error;
  }
};

it('takes apart what a sale takes', () => {
  const [milk, latte, haircut, custom] = needsOf([
    { productId: ids.milk, quantity: 1 },
    { productId: ids.latte, quantity: 3 },
    { productId: ids.haircut, quantity: 2 },
    { productId: 1, quantity: 1 },
  ]);
  expect(milk).toMatchObject({
    kind: 'GOODS',
    packaging: { id: carton, factor: 6, barcode: '66' },
    takes: [{ product: ids.milk, quantity: 6 }],
  });
  expect(latte).toMatchObject({
    kind: 'RECIPE',
    takes: [{ product: ids.milk, quantity: 1.5 }],
    untrackedCost: 0.9,
  });
  expect(haircut).toMatchObject({ kind: 'SERVICE', takes: [], untrackedCost: 3 });
  expect(custom).toMatchObject({ kind: 'CUSTOM', takes: [], untrackedCost: 0 });
});

it('counts all lines together, sold as they are or inside a recipe', () => {
  const milk = { productId: ids.milk, quantity: 1 };
  expect(refusalOf([milk, { productId: ids.latte, quantity: 8 }])).toBeUndefined();
  expect(refusalOf([milk, { productId: ids.latte, quantity: 9 }])).toMatchObject({
    code: 'INSUFFICIENT_STOCK',
    fields: { productId: ids.milk, productName: 'Milk', available: 10, baseUnit: 'liter' },
  });
  expect(refusalOf([{ productId: ids.latte, quantity: 21 }])).toMatchObject({
    fields: { productId: ids.latte, ingredientName: 'Milk', available: 10 },
  });
  expect(refusalOf([{ productId: ids.latte, packagingId: carton, quantity: 1 }])).toMatchObject({
    code: 'VALIDATION_FAILED',
  });
  expect(refusalOf([{ productId: 99, quantity: 1 }])).toMatchObject({ code: 'VALIDATION_FAILED' });
});

it('leaves the last portions of a pinch when the others are sold at once', async () => {
  const add = async (more: object) =>
    (await shop.admin('POST', '/products', { name: 'Cakes', categoryId: 1, ...more })).body.id as number;
  const vanilla = await add({ openingQuantity: 0.05, baseUnit: 'kg', costPrice: 90 });
  const made = { recipeYield: 250, ingredients: [{ ingredientProductId: vanilla, quantity: 0.05 }] };
  const [cake, bread] = [await add(made), await add({ ...made, makeToStock: true })];
  const sell = (quantity: number) =>
    shop.admin('POST', '/sales', {
      items: [{ productId: cake, quantity, unitPrice: 1 }],
      paidAmount: quantity,
      currencyMode: 'USD',
      currencyRate: 1,
      discountType: 'NONE',
    });
  const left = async () => (await shop.admin('GET', `/products/${cake}`)).body.recipeAvailableQuantity;
  expect((await sell(200)).status).toBe(200);
  const order = { productId: bread, quantityProduced: 48 };
  expect((await shop.admin('POST', '/manufacturing', order)).status).toBe(200);
  expect(await left()).toBe(2);
  expect((await sell(3)).status).toBe(409);
  expect((await sell(2)).status).toBe(200);
  expect(await left()).toBe(0);
});

it.each([
  ['a sixth of a kilo', 2, 6, 12],
  ['a third', 1, 3, 3],
  ['a pinch', 1, 600, 600],
])(
  'gives all of a shelf in portions of %s, and no more',
  async (name, openingQuantity, recipeYield, portions) => {
    const add = async (more: object) =>
      (await shop.admin('POST', '/products', { name, categoryId: 1, ...more })).body.id as number;
    const dough = await add({ openingQuantity, baseUnit: 'kg', costPrice: 3 });
    const slice = await add({ recipeYield, ingredients: [{ ingredientProductId: dough, quantity: 1 }] });
    const sell = (quantity: number) =>
      shop.admin('POST', '/sales', {
        items: [{ productId: slice, quantity, unitPrice: 1 }],
        paidAmount: quantity,
        currencyMode: 'USD',
        currencyRate: 1,
        discountType: 'NONE',
      });
    for (let sold = 0; sold < portions - 1; sold++) await sell(1);
    expect((await shop.admin('GET', `/products/${slice}`)).body.recipeAvailableQuantity).toBe(1);
    expect((await sell(2)).status).toBe(409);
    expect((await sell(1)).status).toBe(200);
    expect((await sell(1)).status).toBe(409);
    expect((await shop.admin('GET', `/products/${dough}`)).body.quantityInStock).toBe(0);
    expect(findDifferences()).toEqual([]);
  },
);
