import { describe, expect, it } from 'vitest';
import { type SentRequest, createServices, fakeLocalStore, refuse } from '../../core/testing.ts';
import { type Product, type ProductRequest } from '../../../domain/records/product.ts';
import { ProductWriter } from '../shared/product-writer.ts';
import { BulkCreation } from './bulk-creation.ts';
import { starterCatalogue, starterCatalogueFor } from './starter-catalogue.ts';
import { type SuggestedProduct, faultsOf, productRequest, suggestProducts } from './suggested-products.ts';
import { suggestServices } from './suggested-services.ts';

const count = <T>(items: readonly T[], key: (item: T) => string | undefined) =>
  Object.fromEntries([...Map.groupBy(items, key)].map(([name, group]) => [name, group.length]));

describe('the starter catalogue', () => {
  it('covers each section of a grocery, with the packs of the trade', () => {
    expect(Object.values(count(starterCatalogue, ({ cat }) => cat.en))).toEqual([
      63, 24, 19, 18, 11, 8, 21, 16, 13, 18, 17, 7, 13, 16,
    ]);
    expect(count(starterCatalogue, ({ pack }) => pack?.ar)).toEqual({
      كرتونة: 117,
      علبة: 65,
      طرد: 31,
      كيس: 11,
      كروز: 11,
      صفد: 1,
      undefined: 28,
    });
    const counts = starterCatalogue.map(({ pack }) => pack?.n ?? 4);
    expect([Math.min(...counts), Math.max(...counts)]).toEqual([4, 50]);
    for (const language of ['ar', 'en'] as const) {
      expect(new Set(starterCatalogue.map(({ name }) => name[language])).size).toBe(264);
    }
  });

  it('is for groceries and wholesalers', () => {
    const sizes = (['supermarket', 'wholesale', 'cafe'] as const).map(key => starterCatalogueFor(key).length);
    expect(sizes).toEqual([264, 264, 0]);
  });
});

describe('suggestions', () => {
  const rice = starterCatalogue[0]!;
  const row = (changes: Partial<SuggestedProduct> = {}): SuggestedProduct => ({
    ...suggestProducts([rice], [], 'en')[0]!,
    name: `Rice ${changes.key ?? 0}`,
    ...changes,
  });

  it('leave out what the shop has in either language', () => {
    const names = ['  egyptian RICE,  loose', starterCatalogue[1]!.name.ar];
    expect(suggestProducts(starterCatalogue, names, 'en')).toHaveLength(262);
    const shave = { name: { ar: 'حلاقة ذقن', en: 'Shave' } };
    expect(suggestServices([shave], ['SHAVE'], 'ar')).toEqual([]);
  });

  it.each<[string, Partial<SuggestedProduct>[], object]>([
    ['the same name', [{ name: 'Sugar' }, {}, { name: ' sugar ' }], { 0: 'DupName', 2: 'DupName' }],
    ['the same code', [{ barcode: '62' }, { packBarcode: ' 62 ' }], { 0: 'DupBarcode', 1: 'DupBarcode' }],
    ['one code for unit and pack', [{ barcode: '62', packBarcode: '62' }], { 0: 'DupBarcode' }],
    ['the code of a pack that is off', [{ barcode: '62', packBarcode: '62', packOn: false }], {}],
    ['a pack of one', [{ packN: 1 }, { packN: null }], { 0: 'PackCountError', 1: 'PackCountError' }],
    ['a pack without a name', [{ packName: ' ' }], {}],
  ])('are checked for %s', (_name, changes, expected) => {
    const faults = faultsOf(changes.map((change, key) => row({ ...change, key })));
    const texts = [...faults].map(([key, { text }]) => [key, text.replace('sugProd', '')]);
    expect(Object.fromEntries(texts)).toEqual(expected);
  });

  it('become products with a unit and a pack', () => {
    const request = productRequest(row({ name: ' Rice   A ', barcode: ' 62 ' }), 7);
    expect(request).toMatchObject({
      name: 'Rice A',
      categoryId: 7,
      baseUnit: 'kg',
      barcodeType: 'MANUFACTURER',
    });
    expect(request.packagings).toEqual([
      { name: 'kg', conversionFactor: 1, isDefault: true, barcode: '62' },
      { name: 'Sack', conversionFactor: 25, isDefault: false, barcode: undefined },
    ]);
    expect(productRequest(row({ packName: '' }), 7).packagings).toHaveLength(1);
  });
});

describe('creating many products', () => {
  const request = { name: 'Rice', baseUnit: 'kg' } as ProductRequest;

  /** A backend that loses its answer to the first product and refuses the first pack price. */
  function shop() {
    fakeLocalStore({
      currency_mode: 'SYP',
      currency_main: JSON.stringify({ baseCurrency: 'USD', secondCurrency: 'SYP', rateUnit: 'USD' }),
      currency_rate: '10000',
    });
    const sent: SentRequest[] = [];
    const isFirst = (path: string) => sent.filter(request => request.path === path).length === 1;
    const backend = (request: SentRequest): unknown => {
      sent.push(request);
      if (request.path === '/price-lists') return [{ id: 1 }, { id: 2, isDefault: true }];
      if (request.path === '/categories') return { id: 9, name: 'Staples' };
      if (request.path !== '/products') return sent.length === 5 ? refuse(409) : {};
      const packagings = [
        { id: 11, conversionFactor: 1 },
        { id: 12, conversionFactor: 25 },
      ];
      return isFirst('/products') ? refuse(0) : ({ id: 5, packagings } as Product);
    };
    return { creation: createServices(backend, [BulkCreation, ProductWriter]).get(BulkCreation), sent };
  }

  it('completes what was created when it is sent again', async () => {
    const { creation, sent } = shop();
    const create = () => creation.create(0, request, [20_000, 450_000]);
    await expect(create()).rejects.toThrow();
    expect(creation.created).toBe(0);
    expect([await create(), creation.created]).toEqual([false, 1]);
    expect([await create(), creation.created]).toEqual([true, 1]);
    const log = sent.map(({ method, path, body }) => [
      method,
      path,
      (body as { price?: number } | null)?.price,
    ]);
    expect(log).toEqual([
      ['POST', '/products', undefined],
      ['POST', '/products', undefined],
      ['GET', '/price-lists', undefined],
      ['PUT', '/price-lists/2/packagings', 2],
      ['PUT', '/price-lists/2/packagings', 45],
      ['PUT', '/price-lists/2/packagings', 2],
      ['PUT', '/price-lists/2/packagings', 45],
    ]);
    expect(sent[0]!.headers.get('Idempotency-Key')).toBe(sent[1]!.headers.get('Idempotency-Key'));
  });

  it('creates a category once', async () => {
    const { creation, sent } = shop();
    const find = () => creation.categoryId([], ['مواد تموينية', 'Staples'], 'Staples');
    expect([await find(), await find()]).toEqual([9, 9]);
    expect(sent).toHaveLength(1);
  });
});
