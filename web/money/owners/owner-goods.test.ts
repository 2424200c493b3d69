import { expect, it } from 'vitest';
import { type LookupProduct } from '../../../domain/records/product.ts';
import { canTake, offered, scanGoods } from './owner-goods.ts';

const product = (id: number, fields: Partial<LookupProduct>) =>
  ({
    id,
    name: `P${id}`,
    barcode: `${id}${id}${id}`,
    quantityInStock: 5,
    costPrice: 2,
    ...fields,
  }) as LookupProduct;
const tea = product(1, {
  packagings: [
    { barcode: 'BOX', conversionFactor: 12 },
    { barcode: 'PAIR', conversionFactor: 2 },
  ],
} as object);
const gone = product(2, { quantityInStock: 0 });
const costless = product(3, { costPrice: 0 });
const catalogue = [gone, costless, tea];

it.each([
  ['a new product', null, '111', 1],
  ['a listed product', 2, '111', 3],
  ['a package', 2, 'pair', 4],
  ['a package of more than there is', null, 'BOX', 12],
  ['more than there is of a listed product', 12, 'BOX', 'exceedsAvailableStock'],
  ['nothing known', null, '999', 'productNotFoundByBarcode'],
  ['a product without stock', null, '222', 'outOfStock'],
  ['a product without cost', null, '333', 'ownerWithdrawalNeedsCostPrice'],
])('scans %s', (_what, listed, code, expected) => {
  const scan = scanGoods(listed ? [{ product: tea, quantity: listed }] : [], catalogue, code);
  expect('refusal' in scan ? scan.refusal : scan.line.quantity).toBe(expected);
});

it('takes only what is there and has a cost', () => {
  expect(canTake([])).toBe(false);
  expect([null, 0, 5, 5.1].map(quantity => canTake([{ product: tea, quantity }]))).toEqual([
    false,
    false,
    true,
    false,
  ]);
  expect(canTake([{ product: costless, quantity: 1 }])).toBe(false);
  expect(offered(catalogue, []).map(({ id }) => id)).toEqual([1, 2, 3]);
  expect(offered(catalogue, [{ product: tea, quantity: 1 }]).map(({ id }) => id)).toEqual([2, 3]);
});
