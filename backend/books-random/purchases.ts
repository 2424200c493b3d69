import type { Purchase, ReturnablePurchaseItem } from '../../domain/records/purchase.ts';
import { value } from '../core/db.ts';
import type { Events, RandomShop } from './shop.ts';

export const purchasesEvents = ({
  send,
  now,
  base,
  scale,
  chance,
  pick,
  between,
  currency,
  amountIn,
  discount,
  supplier,
  rice,
  tea,
  salt,
  cut,
  random,
  anyOf,
}: RandomShop): Events => {
  const anyPurchase = (condition = 'true') =>
    value<number>(
      `SELECT id FROM purchases WHERE ${condition} ORDER BY (id * ${Math.ceil(random() * 997)}) % 1009 LIMIT 1`,
    ) ?? 0;
  const recently = () => new Date(now() - 86_400_000 * random()).toISOString().slice(0, 19);
  const line = () => {
    if (chance(0.2)) {
      return {
        productId: null,
        customName: 'Unloading',
        quantity: 1,
        costPerItem: between(scale, 5 * scale, 6),
      };
    }
    const product = pick([rice, tea, tea, salt, cut]);
    return {
      productId: product.id,
      packagingId: pick(product.packagings as { id: number }[]).id,
      quantity: chance(0.3) ? between(0.1, 4, 3) : Math.ceil(random() * 6),
      costPerItem: chance(0.1) ? 0 : between(0.3 * scale, 4 * scale, 6),
      expiryDate: pick([null, '2026-08-01', '2027-01-01']),
    };
  };
  const extraCosts = (code: string) =>
    chance(0.4) ? [{ label: 'Shipping', amount: amountIn(code, between(0.1, 5)) }] : [];
  return {
    buy: async () => {
      const money = currency();
      const supplierId = chance(0.8) ? supplier : undefined;
      return [
        'POST',
        '/purchases',
        {
          ...money,
          ...discount(),
          supplierId,
          extraCosts: extraCosts(money.currencyMode),
          items: Array.from({ length: Math.ceil(random() * 3) }, line).map(item => ({
            ...item,
            ...(chance(0.1) && { sellingPriceOverride: between(scale, 6 * scale) }),
          })),
          ...(supplierId && chance(0.6) && { paidAmount: amountIn(money.currencyMode, between(0, 20)) }),
          ...(chance(0.2) && { amountToPay: amountIn(money.currencyMode, between(0, 30, 0)) }),
          ...(chance(0.1) && { purchaseDate: recently() }),
        },
      ];
    },
    editPurchase: async () => {
      const id = anyPurchase(`type = 'PURCHASE' AND status = 'RECEIVED' AND returned = 0`);
      const purchase: Purchase = (await send('GET', `/purchases/${id}`)).body;
      const code = purchase.currencyMode!;
      const keepsRate = chance(0.8) || code === base;
      return [
        'PUT',
        `/purchases/${id}`,
        {
          currencyMode: code,
          supplierId: chance(0.9) ? purchase.supplierId : pick([supplier, null]),
          currencyRate: keepsRate ? purchase.currencyRate : purchase.currencyRate! * between(0.8, 1.2),
          ...(chance(0.7)
            ? { discountType: purchase.discountType, discountValue: purchase.discountValue }
            : discount()),
          ...(chance(0.2) && { purchaseDate: recently() }),
          ...(chance(0.7) && {
            paidAmount: chance(0.6) ? purchase.paidAmountDisplayTotal : amountIn(code, between(0, 20)),
          }),
          extraCosts: chance(0.7) ? purchase.extraCosts : extraCosts(code),
          items: [
            ...(purchase.items ?? [])
              .filter(() => chance(0.85))
              .map(({ packaging, ...item }) => ({
                ...item,
                packagingId: packaging?.id,
                quantity: item.productId && chance(0.4) ? between(0.1, 5, 3) : item.quantity,
                costPerItem: chance(0.8) ? item.costPerItem : between(scale, 5 * scale),
                expiryDate: chance(0.9) ? item.expiryDate : '2026-12-01',
              })),
            ...(chance(0.3) ? [line()] : []),
          ],
        },
      ];
    },
    returnPurchase: async () => {
      const id = anyPurchase(`type = 'PURCHASE' AND status = 'RECEIVED' AND returned < total`);
      const { body } = await send('GET', `/purchases/${id}/returnable-items`);
      const items: ReturnablePurchaseItem[] = Array.isArray(body) ? body : [];
      return [
        'POST',
        `/purchases/${id}/return`,
        {
          offDebt: chance(0.3),
          items: items
            .filter(item => item.availableToReturn > 0 && chance(0.7))
            .map(item => ({
              purchaseItemId: item.purchaseItemId,
              quantity: chance(0.6) ? item.availableToReturn : between(0.01, item.availableToReturn, 3),
            })),
        },
      ];
    },
    cancelPurchase: async () => [
      'POST',
      `/purchases/${anyPurchase()}/cancel`,
      chance(0.5) ? { backdateToOriginal: true } : {},
    ],
    consign: async () => [
      'POST',
      '/consignment/lots',
      {
        supplierId: supplier,
        commissionType: pick(['PERCENTAGE', 'FIXED_PER_UNIT', 'FIXED_TOTAL']),
        commissionValue: between(0, 20),
        items: [rice, tea].map(({ id, packagings }) => ({
          productId: id,
          packagingId: pick(packagings as { id: number }[]).id,
          quantityReceived: between(0.1, 3, 3),
          referencePrice: pick([null, between(scale, 4 * scale)]),
        })),
      },
    ],
    settleLot: async () => [
      'POST',
      `/consignment/lots/${anyOf('consignment_lots')}/settlement/finalize`,
      { expenses: chance(0.5) ? [{ expenseType: 'STORAGE', amount: between(0.01, scale) }] : [] },
    ],
  };
};
