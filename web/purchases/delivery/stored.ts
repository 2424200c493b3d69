import { convert, isZeroIn, round6, roundIn } from '../../../domain/money.ts';
import { type Purchase, type PurchaseLine } from '../../../domain/records/purchase.ts';
import { type Catalogue } from '../../catalogue/shared/catalogue.ts';
import { type CartMoney, fromBase } from '../../core/currency/typed-money.ts';
import { countedCosts, isCostKept, isQuantityKept, ownCurrency } from './costs.ts';
import {
  type Delivery,
  type DeliveryLine,
  emptyDelivery,
  emptyLine,
  filledLines,
  newKey,
} from './delivery.ts';

/** A recorded purchase as it can be edited, at the rate that it was recorded at. */
export function deliveryOf(purchase: Purchase, money: CartMoney, catalogue: Catalogue): Delivery {
  const { supplierId, supplierName, discountType = 'NONE', discountValue, extraCosts = [] } = purchase;
  return {
    ...emptyDelivery(money),
    lines: (purchase.items ?? []).map(line => lineOf(line, money, catalogue)),
    supplier: supplierId ? { id: supplierId, name: supplierName ?? '' } : null,
    discount: { type: discountType, value: discountValue },
    extraCosts: extraCosts.map(cost => ({ key: newKey(), ...cost })),
    notes: purchase.notes ?? '',
    storedRate: purchase.currencyRate ?? null,
  };
}

function lineOf(stored: PurchaseLine, money: CartMoney, catalogue: Catalogue): DeliveryLine {
  const product = catalogue.get(stored.productId);
  const own = ownCurrency(money, product);
  const cost =
    (own && stored.costPerItemNative) ||
    round6(fromBase({ ...money, code: own ?? money.code }, stored.costPerItem));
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
 * What has settled the purchase so far, in its own currency. `total` is what its lines come to: one that was paid in full
 * stays so, though a round figure was charged for it.
 */
export function paidOf(purchase: Purchase, { shop, code }: CartMoney, total: number): number {
  const { totalAmount = total, paidAmount = 0, currencyRate, paidAmountDisplayTotal } = purchase;
  const paid = paidAmountDisplayTotal ?? convert(shop, paidAmount, shop.base, code, currencyRate ?? 1);
  return isZeroIn(shop, Math.max(0, totalAmount - paid), code) ? total : roundIn(shop, paid, code);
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
