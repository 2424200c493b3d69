import { describe, expect, it } from 'vitest';
import { type ShopCurrencies } from '../../../domain/money.ts';
import { totalOf } from '../../../domain/pricing.ts';
import { shownIn } from '../../core/currency/price.ts';
import { type Cart, changeLine } from './cart.ts';
import { expressIn, lostPrices } from './change-currency.ts';
import { cartOf, lineOf, packaging, pounds, product, shelvesWith } from './fixtures.ts';
import { totalOfCart, typedFor } from './prices.ts';
import { type Put, putOne, putWeighed } from './put.ts';
import { documentCurrency, termsOf } from './settlement.ts';

const local = product(1, { packagings: [packaging(10, 1, 100)] });
const imported = product(2, {
  pricingCurrency: 'USD',
  packagings: [packaging(20, 1, 1, { priceCurrency: 'USD' })],
});
const { catalogue } = shelvesWith([local, imported]);
const money = (code: string, rate = 100, more: Partial<ShopCurrencies> = {}) => ({
  code,
  shop: { ...pounds, rate, ...more },
});
const typed = (sold: typeof local, price: number) =>
  lineOf(sold, 1, { price: typedFor(money('SYP'), sold, price) });
const shownPrices = (cart: Cart) => cart.lines.map(({ price }) => shownIn(cart.money, price));

describe('another currency or rate', () => {
  const cart = cartOf([typed(local, 100), typed(imported, 100)], {
    discount: { type: 'FIXED', value: typedFor(money('SYP'), undefined, 110) },
    paid: { price: 550, currency: 'SYP' },
  });
  const lira = { extras: [{ code: 'TRY', rate: 8, rateUnit: 'TRY' }] };

  it.each([
    ['a new rate: imported goods follow it', money('SYP', 110), [100, 110], 110, 550],
    ['dollars', money('USD'), [1, 1], 1.1, 5.5],
    ['dollars at a new rate', money('USD', 110), [0.91, 1], 1, 5],
    ['a third currency', money('TRY', 100, lira), [12.5, 12.5], 13.75, 68.75],
    ['a third currency at a new rate', money('TRY', 110, lira), [12.5, 13.75], 13.75, 68.75],
  ])('is %s', (_what, to, prices, discount, paid) => {
    const next = expressIn(cart, to, catalogue);
    expect(shownPrices(next)).toEqual(prices);
    expect([termsOf(next).discount.value, termsOf(next).paid]).toEqual([discount, paid]);
  });

  it('changes nothing when it is the same', () => {
    expect(expressIn(cart, money('SYP'), catalogue)).toBe(cart);
  });

  it('keeps a price that is too small for the new decimals', () => {
    expect(shownPrices(expressIn(cartOf([typed(local, 0.3)]), money('USD'), catalogue))).toEqual([0.003]);
  });

  it('leaves no price behind in a currency that the shop gave up', () => {
    const price = { price: 5, currency: 'TRY' };
    const old = cartOf([lineOf(local, 1, { price }), lineOf(imported, 1)], {
      money: money('SYP', 100, lira),
    });
    const next = expressIn(old, money('SYP'), catalogue);
    expect(lostPrices(old, next).map(({ productId }) => productId)).toEqual([1]);
    expect(shownPrices(next)).toEqual([100, null]);
  });
});

describe.each<[string, ShopCurrencies]>([
  ['pounds', { base: 'SYP', second: 'USD', rate: 13_750, rateUnit: 'USD', extras: [] }],
  ['dollars', { base: 'USD', second: 'SYP', rate: 13_750, rateUnit: 'USD', extras: [] }],
])('in a shop that counts in %s', (_base, main) => {
  const shop = {
    ...main,
    extras: [{ code: 'EUR', rate: main.base === 'SYP' ? 15_000 : 1.1, rateUnit: 'EUR' }],
  };
  const codes = ['SYP', 'USD', 'EUR'];
  const goods = codes.map((code, index) => {
    const priced = packaging(index + 1, 1, code === 'SYP' ? 500 : 1.99, { priceCurrency: code });
    return product(index + 1, { pricingCurrency: code, packagings: [priced], quantityInStock: 100 });
  });
  const cheese = product(9, {
    weighed: true,
    packagings: [packaging(9, 1, shop.base === 'SYP' ? 82_500 : 6)],
  });
  const shelves = shelvesWith([...goods, cheese]);
  const begun = (code: string) => cartOf([], { money: { code, shop } });
  const after = (put: Put) => ('refusal' in put ? expect.fail(put.refusal) : put.cart);
  const shownFirst = (cart: Cart, code: string) => expressIn(cart, { code, shop }, shelves.catalogue);
  const charged = ({ money, ...cart }: Cart) =>
    totalOf(shop, totalOfCart({ money, ...cart }, shelves), documentCurrency(money)).totalNative;

  const ways = codes.flatMap(one => codes.filter(other => other !== one).map(other => [one, other] as const));
  it.each(ways)('a cart in %s is the same after a look at %s', (home, other) => {
    const amount = home === 'SYP' ? 4999 : 0.37;
    const cart = goods.reduce((cart, each) => after(putOne(cart, shelves, each)), begun(home));
    const [first] = cart.lines;
    const changed = changeLine(cart, first!.id, { price: typedFor(cart.money, goods[0], amount) });
    const typed = typedFor(cart.money, undefined, amount);
    const discounted: Cart = {
      ...changed,
      discount: { type: 'FIXED', value: typed },
      amountToCharge: typed,
      paid: typed,
    };
    for (const each of [cart, changed, discounted]) {
      const seen = shownFirst(each, other);
      expect(shownFirst(seen, home)).toEqual(each);
      expect(totalOfCart(seen, shelves)).toBe(totalOfCart(each, shelves));
    }
  });

  it.each([10, 100, 1000])('%s pieces cost their price times the quantity, where it was set', quantity => {
    for (const [index, code] of codes.entries()) {
      const cart = { ...begun(code), lines: [lineOf(goods[index]!, quantity)] };
      expect(charged(cart)).toBe(quantity * goods[index]!.packagings[0]!.retailPrice!);
    }
  });

  it.each(ways)('ten pieces cost the same in %s, whether chosen before or after %s', (last, first) => {
    for (const each of [...goods, cheese]) {
      const label = { plu: '', mode: 'price' as const, value: shop.base === 'SYP' ? 41_250 : 3 };
      const fill = (cart: Cart) =>
        each.weighed
          ? after(putWeighed(cart, shelves, each, label))
          : Array.from({ length: 10 }).reduce<Cart>(cart => after(putOne(cart, shelves, each)), cart);
      const late = shownFirst(fill(begun(first)), last);
      expect(charged(late)).toBe(charged(fill(begun(last))));
      expect(charged(shownFirst(late, shop.base))).toBe(charged(fill(begun(shop.base))));
    }
  });
});
