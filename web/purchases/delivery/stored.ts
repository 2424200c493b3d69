import { convert, isZeroIn, round6, roundIn } from '../../../domain/money.ts';
import { type Purchase, type PurchaseLine } from '../../../domain/records/purchase.ts';
import { type Catalogue } from '../../catalogue/shared/catalogue.ts';
import { typedNow } from '../../core/currency/price.ts';
import { type CartMoney, fromBase } from '../../core/currency/typed-money.ts';
import {
  costCurrency,
  countedCosts,
  isCostKept,
  isQuantityKept,
  ownCurrency,
  recordedRate,
} from './costs.ts';
import {
  type Delivery,
  type DeliveryLine,
  discountOf,
  emptyDelivery,
  emptyLine,
  filledLines,
  newKey,
} from './delivery.ts';

/** A recorded purchase as it can be edited, at the rate that it was recorded at. */
export function deliveryOf(purchase: Purchase, money: CartMoney, catalogue: Catalogue): Delivery {
  const { supplierId, supplierName, discountType = 'NONE', extraCosts = [], items = [] } = purchase;
  return {
    ...emptyDelivery(money),
    lines: items.map(line => lineOf(line, money, catalogue)),
    supplier: supplierId ? { id: supplierId, name: supplierName ?? '' } : null,
    discount: discountOf(money, discountType, purchase.discountValue),
    extraCosts: extraCosts.map(cost => ({ key: newKey(), ...cost, amount: typedNow(money, cost.amount) })),
    notes: purchase.notes ?? '',
    recordedRates: recordedRatesOf(purchase, money, catalogue),
  };
}

function recordedRatesOf({ currencyRate, items = [] }: Purchase, money: CartMoney, catalogue: Catalogue) {
  const rates: Record<string, number> = {};
  for (const line of items) {
    const own = ownCurrency(money, catalogue.get(line.productId));
    const rate = own && recordedRate(money.shop, own, line);
    if (rate) rates[own] ??= rate;
  }
  return currencyRate ? { ...rates, [money.code]: currencyRate } : rates;
}

function lineOf(stored: PurchaseLine, money: CartMoney, catalogue: Catalogue): DeliveryLine {
  const product = catalogue.get(stored.productId);
  const code = costCurrency(money, product);
  const price =
    (ownCurrency(money, product) && stored.costPerItemNative) ||
    round6(fromBase({ ...money, code }, stored.costPerItem));
  const cost = { price, currency: code };
  return emptyLine({
    isFree: stored.productId === null,
    name: stored.customName ?? stored.productName ?? '',
    productId: stored.productId,
    packagingId: stored.packaging?.id ?? null,
    quantity: stored.quantity,
    cost,
    expiryDate: stored.expiryDate ?? '',
    stored: { line: stored, cost },
  });
}

/**
 * What was paid of the purchase so far, in its own currency. `total` is the sum of its lines, if they still come to the
 * same: a purchase that was paid in full then counts as fully paid, though a round figure was charged instead of this sum.
 */
export function paidOf(purchase: Purchase, { shop, code }: CartMoney, total: number | null): number {
  const { totalAmount = total ?? 0, paidAmount = 0, currencyRate, paidAmountDisplayTotal } = purchase;
  const paid = paidAmountDisplayTotal ?? convert(shop, paidAmount, shop.base, code, currencyRate ?? 1);
  const isFull = isZeroIn(shop, Math.max(0, totalAmount - paid), code);
  return isFull && total !== null ? total : roundIn(shop, paid, code);
}

/** Whether an edit changes the stock or what it cost, not only the papers. */
export function touchesGoods(delivery: Delivery, { items = [], extraCosts = [] }: Purchase): boolean {
  const lines = filledLines(delivery);
  const isKept = (line: DeliveryLine) =>
    isQuantityKept(line) && isCostKept(line) && line.expiryDate === (line.stored!.line.expiryDate ?? '');
  const costs = countedCosts(delivery, '-');
  const areCostsKept =
    costs.length === extraCosts.length &&
    costs.every(({ id, amount }, at) => id === extraCosts[at]!.id && amount === extraCosts[at]!.amount);
  return lines.length !== items.length || !lines.every(isKept) || !areCostsKept;
}
