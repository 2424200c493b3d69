import { beforeEach, expect, it } from 'vitest';
import { findDifferences } from '../books/proof.ts';
import { value } from '../core/db.ts';
import { openTestShop } from '../testing.ts';

let shop: Awaited<ReturnType<typeof openTestShop>>;
let flour: number;
let bread: number;
beforeEach(async () => {
  shop = await openTestShop();
  await shop.admin('POST', '/installation-setup/complete', {
    baseCurrency: 'SYP',
    secondCurrency: 'USD',
    appName: 'A',
  });
  await shop.admin('PUT', '/exchange-rate-settings', { rate: 100 });
  flour = await add({ name: 'Flour', baseUnit: 'kg', costPrice: 50, openingQuantity: 10 });
  const gas = await add({ name: 'Gas', costPrice: 30, trackStock: false });
  bread = await add({
    name: 'Bread',
    pricingCurrency: 'USD',
    makeToStock: true,
    recipeYield: 10,
    ingredients: [
      { ingredientProductId: flour, quantity: 4 },
      { ingredientProductId: gas, quantity: 1 },
    ],
  });
});

const add = async (request: object) =>
  (await shop.admin('POST', '/products', { categoryId: 1, baseUnit: 'piece', ...request })).body.id as number;
const make = (quantityProduced: number, productId = bread) =>
  shop.admin('POST', '/manufacturing', { productId, quantityProduced });
const product = async (id: number) => (await shop.admin('GET', `/products/${id}`)).body;

it('turns ingredients into goods that are worth what went into them', async () => {
  expect((await shop.admin('GET', '/manufacturing/products')).body).toEqual([
    {
      id: bread,
      name: 'Bread',
      baseUnit: 'piece',
      recipeYield: 10,
      ingredients: [
        { ingredientName: 'Flour', quantity: 4, ingredientStock: 10, ingredientBaseUnit: 'kg' },
        { ingredientName: 'Gas', quantity: 1, ingredientStock: null, ingredientBaseUnit: 'piece' },
      ],
    },
  ]);
  await make(10);
  expect(await product(flour)).toMatchObject({ quantityInStock: 6 });
  expect(await product(bread)).toMatchObject({ quantityInStock: 10, costPrice: 0.23 });

  await shop.admin('POST', `/products/${flour}/adjust-cost`, { newCostPrice: 100 });
  await make(10);
  expect(await product(bread)).toMatchObject({ quantityInStock: 20, costPrice: 0.33 });
  expect((await shop.admin('GET', '/manufacturing')).body).toMatchObject([
    { productName: 'Bread', quantityProduced: 10, unitCost: 43, username: 'owner' },
    { unitCost: 23 },
  ]);
  expect(value(`SELECT sum(amount) FROM posting_lines WHERE account = '5250'`)).toBe(-60);
  expect((await shop.admin('GET', `/stock-adjustments?productId=${bread}`)).body[0]).toMatchObject({
    reason: 'MANUFACTURING_PRODUCTION',
    stockBefore: 10,
    stockAfter: 20,
    unitCostBase: 43,
    referenceId: 2,
  });
  expect(findDifferences()).toEqual([]);
});

it('makes nothing while an ingredient is short, and only what is made in advance', async () => {
  expect((await make(30)).body).toMatchObject({
    code: 'INSUFFICIENT_STOCK',
    message: 'Not enough “Flour” for “Bread”: 10 kg available now.',
  });
  expect((await make(5, flour)).status).toBe(409);
  expect((await make(0)).status).toBe(400);
  expect((await make(1, 999)).status).toBe(400);
  expect((await shop.admin('GET', '/manufacturing')).body).toEqual([]);
  expect((await make(25)).status).toBe(200);
  expect((await product(flour)).quantityInStock).toBe(0);
});

it('takes all of an ingredient that is short by a rounding difference', async () => {
  await shop.admin('POST', '/stock-adjustments', {
    productId: flour,
    quantityChange: -9.167,
    reason: 'LOSS',
  });
  expect((await make(2.083125)).status).toBe(200);
  expect((await product(flour)).quantityInStock).toBe(0);
});
