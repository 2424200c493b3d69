import { rateFor } from '../../../domain/money.ts';
import { type Catalogue } from '../../catalogue/shared/catalogue.ts';
import { type CartMoney } from '../../core/currency/typed-money.ts';
import { shopToday } from '../../core/shop/shop-day.ts';
import { type DraftLine, type NewDraft, type PurchaseDraft } from '../draft/purchase-draft.ts';
import { type Delivery, type DeliveryLine, emptyDelivery, emptyLine, newKey } from './delivery.ts';

const draftLine = (line: DeliveryLine, catalogue: Catalogue): DraftLine => ({
  isFree: line.isFree,
  // Says what it was when the product is gone.
  customName: catalogue.get(line.productId)?.name ?? line.name,
  productId: line.productId,
  quantity: line.quantity,
  costPerItem: line.cost,
  packagingId: line.packagingId,
  sellingPriceOverride: line.sellingPrice,
  expiryDate: line.expiryDate,
});

/** Keeps the day that it was entered on: taken up later, the goods still came in on that day. */
export const draftOf = (delivery: Delivery, catalogue: Catalogue, now: Date): NewDraft => ({
  supplierId: delivery.supplier?.id ?? null,
  supplierName: delivery.supplier?.name ?? null,
  items: delivery.lines.map(line => draftLine(line, catalogue)),
  purchaseDate: delivery.date ?? shopToday(now),
  paidAmountInput: delivery.paid,
  discountType: delivery.discount.type,
  discountValue: delivery.discount.value ?? null,
  extraCosts: delivery.extraCosts.map(({ label, amount }) => ({ label, amount })),
  currencyMode: delivery.money.code,
  currencyRate: rateFor(delivery.money.shop, delivery.money.code),
});

/** `money` is in the draft's currency, if the shop still has it. */
export const takenUp = (draft: PurchaseDraft, money: CartMoney, now: Date): Delivery => ({
  ...emptyDelivery(money),
  lines: draft.items.length
    ? draft.items.map(item =>
        emptyLine({
          isFree: item.isFree,
          name: item.customName,
          productId: item.productId,
          packagingId: item.packagingId,
          quantity: item.quantity,
          cost: item.costPerItem,
          sellingPrice: item.sellingPriceOverride,
          expiryDate: item.expiryDate,
        }),
      )
    : [emptyLine()],
  supplier: draft.supplierId === null ? null : { id: draft.supplierId, name: draft.supplierName ?? '' },
  discount: { type: draft.discountType, value: draft.discountValue },
  extraCosts: draft.extraCosts.map(cost => ({ key: newKey(), ...cost })),
  paid: draft.paidAmountInput,
  date: draft.purchaseDate === shopToday(now) ? null : draft.purchaseDate,
});
