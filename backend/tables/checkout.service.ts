import { round6 } from '../../domain/money.ts';
import type { Sale } from '../../domain/records/sale.ts';
import type { TableCheckoutRequest } from '../../domain/records/table-order.ts';
import { now } from '../core/clock.ts';
import { one, run } from '../core/db.ts';
import type { Actor } from '../core/http.ts';
import { refuse } from '../core/refusal.ts';
import { sell } from '../sales/sell.ts';
import { endReservation } from './layout.service.ts';
import { getOrder, refuseUnlessOpen } from './orders.service.ts';

/** Sells what the table ordered. A booking ends once the guests that it was made for have paid. */
export function checkOut(actor: Actor, id: number, { orderTotal, ...request }: TableCheckoutRequest): Sale {
  refuseUnlessOpen(id);
  const { items, totalAmount, tableNumber } = getOrder(id);
  if (orderTotal !== undefined && round6(orderTotal - totalAmount) !== 0) throw changedMeanwhile();
  const served = items.map(({ productId, packagingId, quantity, pricePerItem, customName }) => ({
    productId,
    packagingId,
    quantity,
    customName,
    unitPrice: pricePerItem,
  }));
  const sale = sell(actor, { ...request, items: served }, { isServed: true });
  run(`UPDATE table_orders SET status = 'PAID', closed_at = :at, sale_id = :sale WHERE id = :id`, {
    id,
    at: now(),
    sale: sale.id,
  });
  if (one('SELECT 1 FROM table_orders WHERE id = :id AND booked', { id })) endReservation(tableNumber);
  return sale;
}

const changedMeanwhile = () =>
  refuse(409, 'ORDER_CHANGED', [
    'The order was changed on another device. Check the new total.',
    'تغيّر الطلب من جهاز آخر. راجع المجموع الجديد.',
  ]);
