import { lineTotal } from '../../../domain/pricing.ts';
import { packagingOf } from '../../catalogue/shared/catalogue.ts';
import { type CartMoney, roundTyped, toBase, typedPrice } from '../../core/currency/typed-money.ts';
import { type Cart, type CartLine, type Shelves, quantityOf, soldLines } from './cart.ts';
import { cataloguePrice, unitCost, unitPrice } from './prices.ts';

/** A line as it will be sold. Amounts are in the base currency, per packaging, unless they are typed. */
export interface SummaryLine {
  line: CartLine;
  name: string;
  unit: string;
  quantity: number;
  cataloguePrice: number;
  /** In the cart's money. */
  typedPrice: number | null;
  unitPrice: number;
  total: number;
  /** 0 when nobody knows. */
  cost: number;
}

/** The cart as the cashier confirms it; prices can still change. */
export type Summary = readonly SummaryLine[];

const priced = (line: Omit<SummaryLine, 'total'>): SummaryLine => ({
  ...line,
  total: lineTotal(line.quantity, line.unitPrice),
});

const sellsSame = (a: CartLine, b: CartLine): boolean =>
  a.id === b.id && a.productId === b.productId && a.packagingId === b.packagingId;

/** A price changed in the `previous` summary stays, unless the line has one of its own. */
export function summarise(cart: Cart, shelves: Shelves, previous: Summary = []): Summary {
  return soldLines(cart).map(line => {
    const product = shelves.catalogue.get(line.productId);
    const packaging = packagingOf(product, line.packagingId);
    const before = previous.find(each => sellsSame(each.line, line));
    const isChanged = before && before.unitPrice !== before.cataloguePrice;
    const price = !line.price && isChanged ? before.unitPrice : unitPrice(cart, shelves, line);
    return priced({
      line,
      name: line.customName || product?.name || '',
      unit: packaging?.name ?? product?.baseUnit ?? 'piece',
      quantity: quantityOf(shelves, line),
      cataloguePrice: cataloguePrice(cart, packaging),
      typedPrice: typedPrice(cart.money, price),
      unitPrice: price,
      cost: line.cost
        ? toBase(cart.money, line.cost)
        : product
          ? unitCost(cart.money, product, packaging)
          : 0,
    });
  });
}

const withPrice = (
  summary: Summary,
  lineId: number,
  price: (line: SummaryLine) => Partial<SummaryLine>,
): Summary => summary.map(each => (each.line.id === lineId ? priced({ ...each, ...price(each) }) : each));

/** Takes a price as it is being typed. Without one the line can't be sold. */
export const typePrice = (
  summary: Summary,
  money: CartMoney,
  lineId: number,
  typed: number | null,
): Summary =>
  withPrice(summary, lineId, () => {
    const price = typed && typed > 0 ? roundTyped(money, typed) : 0;
    return { typedPrice: price || null, unitPrice: toBase(money, price) };
  });

/** Once the field is left without a price, the catalogue's comes back. */
export const settlePrice = (summary: Summary, money: CartMoney, lineId: number): Summary =>
  withPrice(summary, lineId, line =>
    line.typedPrice
      ? line
      : { typedPrice: typedPrice(money, line.cataloguePrice), unitPrice: line.cataloguePrice },
  );

export const subtotalOf = (summary: Summary): number => summary.reduce((sum, { total }) => sum + total, 0);

export const hasAllPrices = (summary: Summary): boolean =>
  summary.length > 0 && summary.every(({ typedPrice: price }) => price !== null && price > 0);
