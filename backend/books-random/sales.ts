import type { Sale } from '../../domain/records/sale.ts';
import type { Events, RandomShop } from './shop.ts';

export const salesEvents = ({
  send,
  now,
  base,
  scale,
  chance,
  pick,
  between,
  currency,
  amountIn,
  clients,
  line,
  discount,
  anySale,
  anyOf,
  random,
}: RandomShop): Events => ({
  sell: async () => {
    const money = currency();
    const items = Array.from({ length: Math.ceil(random() * 3) }, line);
    const clientId = chance(0.7) ? pick(clients) : undefined;
    const paidAmount = !clientId || chance(0.4) ? 1e9 : amountIn(money.currencyMode, between(0, 20));
    const past = new Date(now() - 86_400_000 * random()).toISOString().slice(0, 19);
    return [
      'POST',
      '/sales',
      {
        ...money,
        ...discount(),
        items,
        clientId,
        paidAmount,
        ...(chance(0.2) && { amountToCharge: amountIn(money.currencyMode, between(0, 30, 0)) }),
        ...(chance(0.4) && { workerId: anyOf('workers') || null }),
        ...(chance(0.15) && { createdAt: past }),
        ...(chance(0.1) && { saleDate: past }),
      },
    ];
  },
  return: async () => {
    const id = anySale(`type = 'SALE' AND status = 'ACTIVE'`);
    const { body: items } = await send('GET', `/sales/${id}/returnable-items`);
    const back = (Array.isArray(items) ? items : []).filter(
      item => item.availableToReturn > 0 && chance(0.7),
    );
    return [
      'POST',
      `/sales/${id}/return`,
      {
        offDebt: chance(0.3),
        items: back.map(item => ({
          saleItemId: item.saleItemId,
          quantity: chance(0.6) ? item.availableToReturn : between(0.01, item.availableToReturn, 3),
        })),
      },
    ];
  },
  cancel: async () => ['POST', `/sales/${anySale()}/cancel`, { backdateToOriginal: chance(0.5) }],
  edit: async () => {
    const id = anySale(`type = 'SALE' AND status = 'ACTIVE' AND linked = 0`);
    const sale: Sale = (await send('GET', `/sales/${id}`)).body;
    const kept = (sale.items ?? []).filter(() => chance(0.8));
    return [
      'PUT',
      `/sales/${id}`,
      {
        currencyMode: sale.currencyMode,
        clientId: chance(0.8) ? sale.clientId : pick([...clients, undefined]),
        currencyRate:
          chance(0.8) || sale.currencyMode === base
            ? sale.currencyRate
            : sale.currencyRate! * between(0.8, 1.2),
        ...(chance(0.7)
          ? { discountType: sale.discountType, discountValue: sale.discountValue }
          : discount()),
        ...(chance(0.2) && { saleDate: new Date(now() - 86_400_000 * random()).toISOString().slice(0, 19) }),
        ...(chance(0.7) && {
          paidAmount: chance(0.5) ? sale.paidAmountDisplay : amountIn(sale.currencyMode!, between(0, 20)),
        }),
        settleRemainderAsDiscount: chance(0.2),
        items: [
          ...kept.map(item => ({
            id: item.id,
            productId: item.productId,
            packagingId: item.packaging?.id,
            quantity: item.editLocked || chance(0.5) ? item.quantity : between(0.1, 5, 3),
            unitPrice: item.editLocked || chance(0.7) ? item.priceAtSale : between(scale, 5 * scale),
          })),
          ...(chance(0.3) ? [line()] : []),
        ],
      },
    ];
  },
});
