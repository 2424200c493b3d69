import type { TableOrder } from '../../domain/records/table-order.ts';
import type { Events, RandomShop } from './shop.ts';

export const tablesEvents = ({
  send,
  chance,
  pick,
  between,
  currency,
  amountIn,
  clients,
  line,
  discount,
}: RandomShop): Events => {
  const served = async (): Promise<TableOrder> => {
    const { body: order } = await send('POST', '/table-orders', { tableNumber: pick(['1', '2', 'Garden']) });
    await send('POST', `/table-orders/${order.id}/items`, line());
    await send('POST', `/table-orders/${order.id}/items`, line());
    const { items }: TableOrder = (await send('GET', `/table-orders/${order.id}`)).body;
    for (const { id } of items.slice(0, 1)) {
      await send('PUT', `/table-orders/${order.id}/items/${id}`, { notes: 'hot', notesFor: 1 });
    }
    return (await send('GET', `/table-orders/${order.id}`)).body;
  };
  return {
    closeCheck: async () => {
      const money = currency();
      const { id, totalAmount: orderTotal } = await served();
      const clientId = chance(0.5) ? pick(clients) : undefined;
      const paidAmount = clientId ? amountIn(money.currencyMode, between(0, 20)) : 1e9;
      const request = { ...money, ...discount(), orderTotal, paidAmount, clientId };
      return ['POST', `/table-orders/${id}/checkout`, request];
    },
    cancelTable: async () => ['POST', `/table-orders/${(await served()).id}/cancel`, {}],
  };
};
