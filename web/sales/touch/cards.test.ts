import { describe, expect, it } from 'vitest';
import { cartOf, lineOf, packaging, product, shelvesWith } from '../cart/fixtures.ts';
import { totalOfCart } from '../cart/prices.ts';
import { Availability } from '../cart/stock.ts';
import { cardsOf, hueOf, stockOf } from './cards.ts';
import { newestFirst } from './newest-first.ts';

const box = packaging(11, 12, 130);
const gum = product(1, { packagings: [packaging(10, 1, 12), box], quantityInStock: 20 });
const cheese = product(2, {
  baseUnit: ' KG ',
  weighed: true,
  quantityInStock: 0.4,
  packagings: [packaging(20, 1, 2.5)],
});

describe('a card', () => {
  it.each([
    ['each packaging', gum, { hasPackagings: true, hasAmounts: true }, ['1:10', '1:11']],
    ['the usual packaging', gum, { hasPackagings: false, hasAmounts: true }, ['1:10']],
    ['an amount', cheese, { hasPackagings: true, hasAmounts: true }, ['2:20', '2:20:amount']],
    ['no packaging', product(7, { packagings: [] }), { hasPackagings: true, hasAmounts: false }, ['7:none']],
  ])('stands for %s', (_, of, choices, keys) => {
    expect(cardsOf(of, choices).map(({ key }) => key)).toEqual(keys);
  });

  it.each([
    ['some are left', gum, 0, 5, false, { state: 'left', left: 15 }],
    ['the order has them all', gum, 0, 20, false, { state: 'full', left: 0 }],
    ['there are too few for a box', { ...gum, quantityInStock: 10 }, 1, 0, false, { state: 'few', left: 10 }],
    ['the order leaves no whole box', gum, 1, 12, false, { state: 'full', left: 0 }],
    ['a part of a kilo is left', cheese, 0, 0, true, { state: 'left', left: 0.4 }],
    ['the shelf is empty', { ...gum, quantityInStock: 0 }, 0, 0, false, { state: 'out', left: 0 }],
  ])('says that %s', (_, of, at, inOrder, sellsFractions, said) => {
    const shelves = shelvesWith([of]);
    const card = cardsOf(of, { hasPackagings: true, hasAmounts: false })[at]!;
    const now = new Availability(shelves, [lineOf(of, inOrder)]);
    expect(stockOf(card, new Availability(shelves, []), now, sellsFractions)).toEqual(said);
  });

  it('has the colour of its category on every device', () => {
    expect(['', 'A', 'Drinks', 'Coffee', 'Sweets'].map(hueOf)).toEqual([50, 150, 0, 305, 195]);
  });
});

describe('the cart of the quick sale', () => {
  const shelves = shelvesWith([gum, { ...cheese, quantityInStock: 7 }]);

  it('takes a new line at its top, one more where the line is, and nothing that is not there', () => {
    let cart = cartOf([]);
    for (const [of, sold] of [
      [gum, gum.packagings[0]],
      [gum, box],
      [gum, gum.packagings[0]],
    ] as const) {
      const put = newestFirst.one(cart, shelves, of, sold);
      if ('cart' in put) ({ cart } = put);
    }
    expect(cart.lines.map(({ packagingId, quantity }) => [packagingId, quantity])).toEqual([
      [11, 1],
      [10, 2],
    ]);
    expect(newestFirst.one(cart, shelves, gum, box)).toEqual({ refusal: 'stockLimitReached' });
  });

  it('charges what a label says, each on its own line, whatever money is shown', () => {
    const label = { plu: '', mode: 'price', value: 7.5 } as const;
    const empty = cartOf([]);
    for (const code of ['SYP', 'USD']) {
      let cart = { ...empty, money: { ...empty.money, code } };
      for (let count = 0; count < 2; count++) {
        const put = newestFirst.weighed(cart, shelves, cheese, label);
        if ('cart' in put) ({ cart } = put);
      }
      expect(cart.lines.map(({ quantity }) => quantity)).toEqual([3, 3]);
      expect(totalOfCart(cart, shelves)).toBeCloseTo(15, 5);
      expect(newestFirst.weighed(cart, shelves, cheese, label)).toHaveProperty('refusal');
    }
  });
});
