import { expect, it } from 'vitest';
import type { Product } from '../../domain/records/product.ts';
import { findDifferences } from '../books/proof.ts';
import { writeWorkbook } from '../core/workbooks.ts';
import { openTestShop } from '../testing.ts';

type Shop = Awaited<ReturnType<typeof openTestShop>>;

const importFile = async (shop: Shop, file: Buffer) =>
  (await shop.upload('/products/import-excel', file)).body;

const products = async (shop: Shop): Promise<Partial<Product>[]> =>
  (await shop.admin('GET', '/products?sortBy=name&size=100')).body.content.map(
    ({ id: _, createdAt: _at, category, packagings, ingredients, ...rest }: Product) => ({
      ...rest,
      category: category.name,
      packagings: packagings.map(({ id: _id, ...packaging }) => packaging),
      ingredients: ingredients.map(({ quantity }) => quantity),
    }),
  );

it('takes its own export in again, once, recipes and units included', async () => {
  const shop = await openTestShop();
  const add = async (request: object): Promise<Product> =>
    (await shop.admin('POST', '/products', { categoryId: 1, barcodeType: 'MANUFACTURER', ...request })).body;
  const flour = await add({
    name: '=Flour',
    barcode: '007',
    baseUnit: 'kg',
    costPrice: 1.5,
    openingQuantity: 20,
  });
  const cake = await add({
    name: 'Cake',
    barcode: '8',
    recipeYield: 4,
    ingredients: [{ ingredientProductId: flour.id, quantity: 2 }],
  });
  await add({
    name: 'Milk',
    barcode: '9',
    openingQuantity: 24,
    openingStockExpiryDate: '2031-05-01',
    packagings: [
      { name: 'قطعة', conversionFactor: 1 },
      { name: 'box', conversionFactor: 12, barcode: '10', isDefault: true },
    ],
  });
  await shop.admin('PUT', '/price-lists/1/packagings', { packagingId: cake.packagings[0]!.id, price: 3.25 });
  const before = await products(shop);
  const file = (
    await shop.app.inject({
      url: '/api/products/export-excel',
      headers: { authorization: `Bearer ${shop.token}` },
    })
  ).rawPayload;
  expect(await importFile(shop, file)).toMatchObject({ created: 0, skipped: 3, errors: 0 });

  const other = await openTestShop();
  expect(await importFile(other, file)).toEqual({
    created: 3,
    skipped: 0,
    recipesLinked: 1,
    errors: 0,
    errorMessages: [],
  });
  expect(await products(other)).toEqual(before);
  expect(findDifferences()).toEqual([]);
});

it('adds the products of a file once that is sent again before the first is through', async () => {
  const shop = await openTestShop();
  const goods = Array.from({ length: 120 }, (_, index) => [`P${index}`, 10]);
  const file = await writeWorkbook([['Name', 'Quantity'], ...goods], 'en');
  const results = await Promise.all([importFile(shop, file), importFile(shop, file)]);
  expect(results.reduce((sum, { created }) => sum + created, 0)).toBe(120);
});

it('names the rows that it can’t take, and keeps the others', async () => {
  const shop = await openTestShop();
  const file = await writeWorkbook(
    [
      ['Name', 'Barcode', 'Cost', 'Category', 'Ingredients', 'Currency', 'Expiry date'],
      ['Tea', '1', '١٫٥', 'Drinks', null],
      ['Sugar', '1', 1, 'Drinks', null],
      ['Salt', null, 'cheap', 'Spices', null],
      [null, '5', 1, null, null],
      ['Soup', null, 1, null, 'Carrot | 1'],
      ['Oil', null, 2, null, null, 'EUR'],
      ['Rice', '12/٣', 2],
      ['Milk', null, 2, null, null, null, '2027-13-45'],
      ['Bun', null, 1, null, 'Jam | 1'],
      ['Jam', null, '0,45', 'Uncategorized'],
    ],
    'en',
  );
  expect(await importFile(shop, file)).toEqual({
    created: 3,
    skipped: 0,
    recipesLinked: 1,
    errors: 7,
    errorMessages: [
      'Row 3: “Tea” has the barcode 1 already.',
      'Row 4: “cheap” is not a number.',
      'Row 5: Enter a name for the product.',
      'Row 6: The ingredient “Carrot” isn’t in the shop. Ingredients are written like: Flour | 0.5; Sugar | 0.1',
      'Row 7: EUR is not a currency of this shop. Add it first.',
      'Row 8: The barcode “\u206812/٣\u2069” can’t be scanned: use English letters, numbers and - _ . only.',
      'Row 9: Write the expiry date like 31/12/2030.',
    ],
  });
  const categories = (await shop.admin('GET', '/categories')).body.map((each: { name: string }) => each.name);
  expect(categories).toContain('Drinks');
  expect(categories).not.toContain('Spices');
  expect(categories).not.toContain('Uncategorized');
  expect(await importFile(shop, Buffer.from('no workbook'))).toMatchObject({ created: 0, errors: 1 });
});

it('reads yes and no as shops write them', async () => {
  const shop = await openTestShop();
  const [yes, no] = [
    ['نعم', 'Yes', true, 1],
    ['لا', 'No', false, 0, null],
  ];
  const said = [...yes, ...no].map((word, index) => [`P${index}`, 5, word, word, word, word]);
  const headings = ['Name', 'Quantity', 'Without stock', 'Weighed', 'Can be ingredient', 'Made ahead'];
  const file = await writeWorkbook([headings, ...said, ['Unclear', 5, 'perhaps']], 'en');
  expect(await importFile(shop, file)).toMatchObject({
    created: said.length,
    errorMessages: ['Row 11: “perhaps” is neither yes nor no.'],
  });
  const read = (await products(shop)).filter(({ name }) => name!.startsWith('P')).reverse();
  expect(read).toMatchObject([
    ...yes.map(() => ({ trackStock: false, weighed: true, canBeIngredient: true, quantityInStock: 0 })),
    ...no.map(() => ({ trackStock: true, weighed: false, canBeIngredient: false, quantityInStock: 5 })),
  ]);
});

it('reads dates and currencies as shops write them, and tells which columns it doesn’t know', async () => {
  const shop = await openTestShop();
  await shop.admin('POST', '/currencies', { code: 'EUR', rate: 1.25 });
  const file = await writeWorkbook(
    [
      ['اسم المادة', 'الكميه', 'سعر البيع', 'العملة', 'تاريخ الصلاحية', 'سعر الجملة'],
      ['لبن', 5, 3, 'يورو', '٣١/٠١/٢٠٣٥', 2],
    ],
    'ar',
  );
  const result = await importFile(shop, file);
  expect(result).toMatchObject({
    created: 1,
    errors: 0,
    errorMessages: [expect.stringMatching(/: سعر الجملة$/)],
  });
  expect((await products(shop)).find(({ name }) => name === 'لبن')).toMatchObject({
    quantityInStock: 5,
    packagings: [expect.objectContaining({ retailPrice: 3 })],
    pricingCurrency: 'EUR',
    nearestExpiryDate: '2035-01-31',
  });
  const nameless = await writeWorkbook(
    [
      ['بضاعة', 'السعر'],
      ['لبن', 3],
    ],
    'ar',
  );
  expect(await importFile(shop, nameless)).toMatchObject({ created: 0, errors: 1 });
});
