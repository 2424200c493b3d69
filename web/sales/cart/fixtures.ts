import { type ShopCurrencies } from '../../../domain/money.ts';
import { type LookupProduct, type Packaging } from '../../../domain/records/product.ts';
import { Catalogue, packagingOf } from '../../catalogue/shared/catalogue.ts';
import { type Cart, type CartLine, type Shelves, emptyCart, emptyLine } from './cart.ts';
import { stockLevels } from './stock.ts';

/** A small shop for tests: pounds, with dollars at 100. */
export const pounds: ShopCurrencies = { base: 'SYP', second: 'USD', rate: 100, rateUnit: 'USD', extras: [] };

export const packaging = (
  id: number,
  factor: number,
  price: number,
  more: Partial<Packaging> = {},
): Packaging => ({
  id,
  name: factor === 1 ? 'piece' : `box of ${factor}`,
  conversionFactor: factor,
  barcode: null,
  isDefault: false,
  retailPrice: price,
  priceCurrency: null,
  ...more,
});

export const product = (id: number, more: Partial<LookupProduct> = {}): LookupProduct => ({
  id,
  name: `Product ${id}`,
  barcode: String(1000 + id),
  baseUnit: 'piece',
  categoryName: 'Food',
  costPrice: 10,
  pricingCurrency: null,
  quantityInStock: 10,
  trackStock: true,
  system: false,
  recipe: false,
  weighed: false,
  makeToStock: false,
  recipeYield: 1,
  packagings: [packaging(id * 10, 1, 12)],
  recipeIngredients: [],
  ...more,
});

export const shelvesWith = (products: LookupProduct[], sellsFractions = false): Shelves => ({
  catalogue: new Catalogue(products),
  stock: stockLevels(products),
  sellsFractions,
});

export const lineOf = (sold: LookupProduct, quantity: number, more: Partial<CartLine> = {}): CartLine => ({
  ...emptyLine(),
  productId: sold.id,
  packagingId: packagingOf(sold)?.id ?? null,
  quantity,
  ...more,
});

export const cartOf = (lines: CartLine[], more: Partial<Cart> = {}): Cart =>
  emptyCart({
    id: 'cart_1',
    slot: 1,
    money: { code: 'SYP', shop: pounds },
    ...(lines.length && { lines }),
    ...more,
  });
