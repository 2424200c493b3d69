import {
  convertToday,
  decimalsOf,
  rateFor,
  round,
  round6,
  roundIn,
  shownDecimals,
} from '../../../domain/money.ts';
import { lineTotal } from '../../../domain/pricing.ts';
import { type LookupProduct, type Packaging } from '../../../domain/records/product.ts';
import { type Catalogue } from '../../catalogue/shared/catalogue.ts';
import { pricingCurrency } from '../../core/currency/pricing-currency.ts';
import { type CartMoney } from '../../core/currency/typed-money.ts';
import { type Delivery, type DeliveryLine, filledLines } from './delivery.ts';

/** The currency that a product is priced in, when that isn't the base currency. */
export function ownCurrency({ shop }: CartMoney, product: LookupProduct | undefined): string | null {
  const code = pricingCurrency(shop, product?.pricingCurrency);
  return code === shop.base ? null : code;
}

/** What the cost and the new selling price of a product are typed in. */
export const costCurrency = (money: CartMoney, product: LookupProduct | undefined): string =>
  ownCurrency(money, product) ?? money.code;

/** A cost that was worked out, at as many decimals as somebody would write. */
function written({ shop }: CartMoney, amount: number, code: string): number {
  const decimals = shownDecimals(amount, decimalsOf(shop, code));
  return round(amount, amount < 100 ? Math.max(2, decimals) : decimals);
}

/** What the packaging cost the shop so far; null for who may not see that. */
export function usualCost(
  money: CartMoney,
  product: LookupProduct,
  packaging: Packaging | undefined,
): number | null {
  if (product.costPrice === null) return null;
  const code = costCurrency(money, product);
  const perUnit = convertToday(
    money.shop,
    product.costPrice,
    pricingCurrency(money.shop, product.pricingCurrency),
    code,
  );
  return written(money, perUnit * (packaging?.conversionFactor ?? 1), code);
}

/** What the packaging sells for now; null without a price. */
export function currentPrice(
  money: CartMoney,
  product: LookupProduct | undefined,
  packaging: Packaging | undefined,
): number | null {
  if (!packaging?.retailPrice) return null;
  const from = pricingCurrency(money.shop, packaging.priceCurrency);
  const code = costCurrency(money, product);
  return written(money, convertToday(money.shop, packaging.retailPrice, from, code), code);
}

/** An amount typed in a line, in the base currency. */
export const lineAmountToBase = (
  money: CartMoney,
  product: LookupProduct | undefined,
  amount: number | null,
): number => round6(convertToday(money.shop, amount ?? 0, costCurrency(money, product), money.shop.base));

const isSameAmount = (a: number | null, b: number): boolean => Math.abs((a ?? 0) - b) <= 1e-6;

export const isCostKept = ({ stored, cost }: DeliveryLine): boolean =>
  !!stored && isSameAmount(cost, stored.cost);

export const isQuantityKept = ({ stored, quantity }: DeliveryLine): boolean =>
  !!stored && isSameAmount(quantity, stored.line.quantity);

/** The rate that the stored amounts of an edited purchase were converted at. */
const isAtStoredRate = ({ money, storedRate }: Delivery): boolean =>
  !storedRate || rateFor(money.shop, money.code) === storedRate;

/** What one packaging of a line costs, in the base currency. */
export function unitCostBase(
  delivery: Delivery,
  line: DeliveryLine,
  product: LookupProduct | undefined,
): number {
  const isKept = isCostKept(line) && isAtStoredRate(delivery);
  return isKept ? line.stored!.line.costPerItem : lineAmountToBase(delivery.money, product, line.cost);
}

/** In packagings; free text is always one. */
export const quantityOf = ({ isFree, quantity }: DeliveryLine): number =>
  isFree ? 1 : Math.max(0, quantity ?? 0);

/** A line's total in the currency that it is typed in. */
export const typedTotal = (line: DeliveryLine): number => round(quantityOf(line) * (line.cost ?? 0), 4);

/** The cost that makes the line come to a total; null when none does. */
export function costForTotal(line: DeliveryLine, total: number | null): number | null {
  const quantity = quantityOf(line);
  return total === null || total < 0 || quantity <= 0 ? null : round6(total / quantity);
}

export interface Subtotals {
  all: number;
  /** Of products alone: what extra costs can be spread over. */
  goods: number;
}

/** In the base currency. */
export function subtotalsOf(delivery: Delivery, catalogue: Catalogue): Subtotals {
  const totals = { all: 0, goods: 0 };
  for (const line of filledLines(delivery)) {
    const cost = unitCostBase(delivery, line, catalogue.get(line.productId));
    const total = lineTotal(quantityOf(line), cost);
    totals.all += total;
    if (!line.isFree) totals.goods += total;
  }
  return { all: round6(totals.all), goods: round6(totals.goods) };
}

/** Extra costs that count, as they are sent. */
export const countedCosts = ({ money, extraCosts }: Delivery, unnamed: string) =>
  extraCosts.flatMap(({ id, label, amount }) => {
    const counted = roundIn(money.shop, amount ?? 0, money.code);
    return counted > 0 ? [{ id, label: label.trim() || unnamed, amount: counted }] : [];
  });
