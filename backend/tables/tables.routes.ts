import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { MAX_NOTE_LENGTH } from '../../domain/records/table-order.ts';
import { write } from '../core/http.ts';
import { amount, idParam, maybe, quantity, rateOf } from '../core/schema.ts';
import { checkOut } from './checkout.service.ts';
import { addItem, changeItem, noteSent, removeItem } from './items.service.ts';
import { claimOrder, releaseOrder } from './kitchen-claims.ts';
import { cancelOrder, getOrder, openOrder, openOrders } from './orders.service.ts';

const id = Type.Integer({ minimum: 1 });
const notes = Type.String({ maxLength: MAX_NOTE_LENGTH });
const label = Type.String({ minLength: 1, maxLength: 100 });

const itemRequest = Type.Object({
  productId: id,
  packagingId: maybe(id),
  quantity,
  unitPrice: amount,
  customName: maybe(Type.String({ maxLength: 255 })),
  notes: maybe(notes),
});
const itemUpdate = Type.Object({
  quantity: Type.Optional(quantity),
  by: Type.Optional(Type.Number({ minimum: -1, maximum: 1 })),
  unitPrice: Type.Optional(amount),
  notes: Type.Optional(notes),
  notesFor: Type.Optional(quantity),
});
const told = Type.Object({
  items: Type.Optional(Type.Array(Type.Object({ id, sentQuantity: quantity }), { maxItems: 1000 })),
});
const claimKey = Type.String({ minLength: 1, maxLength: 100 });
const checkoutRequest = Type.Object({
  currencyMode: Type.String({ maxLength: 10 }),
  currencyRate: amount,
  rateOf,
  discountType: Type.Enum(['NONE', 'PERCENTAGE', 'FIXED']),
  discountValue: Type.Optional(amount),
  paidAmount: amount,
  clientId: Type.Optional(id),
  amountToCharge: Type.Optional(amount),
  orderTotal: Type.Optional(amount),
});

const config = { rights: ['PAGE_TABLE_ORDERS'] } as const;
const readable = { rights: ['PAGE_TABLE_ORDERS', 'PAGE_QUICK_SALE'] } as const;

export const tableRoutes: FastifyPluginAsyncTypebox = async app => {
  app.get(
    '/table-orders',
    {
      schema: { querystring: Type.Object({ status: Type.Enum(['OPEN'], { default: 'OPEN' }) }) },
      config: readable,
    },
    async () => openOrders(),
  );

  app.post(
    '/table-orders',
    {
      schema: { body: Type.Object({ tableNumber: label, isFree: Type.Optional(Type.Boolean()) }) },
      config,
    },
    async request => write(request, () => openOrder(request.body.tableNumber, request.body.isFree)),
  );

  app.get('/table-orders/:id', { schema: { params: idParam }, config }, async request =>
    getOrder(request.params.id),
  );

  app.post(
    '/table-orders/:id/items',
    { schema: { params: idParam, body: itemRequest }, config },
    async request => write(request, () => addItem(request.params.id, request.body)),
  );

  const itemParams = Type.Object({ id, itemId: id });
  app.put(
    '/table-orders/:id/items/:itemId',
    { schema: { params: itemParams, body: itemUpdate }, config },
    async request => write(request, () => changeItem(request.params.id, request.params.itemId, request.body)),
  );

  app.delete('/table-orders/:id/items/:itemId', { schema: { params: itemParams }, config }, async request =>
    write(request, () => removeItem(request.params.id, request.params.itemId)),
  );

  app.post(
    '/table-orders/:id/send-to-kitchen',
    { schema: { params: idParam, body: told }, config },
    async request => write(request, () => noteSent(request.params.id, request.body.items)),
  );

  app.post(
    '/table-orders/:id/kitchen-claims',
    { schema: { params: idParam, body: Type.Object({ key: claimKey }) }, config },
    async request => write(request, () => claimOrder(request.params.id, request.body.key)),
  );

  app.post(
    '/table-orders/:id/kitchen-claims/:key/release',
    { schema: { params: Type.Object({ id, key: claimKey }) }, config },
    async request => write(request, () => releaseOrder(request.params.id, request.params.key)),
  );

  app.post('/table-orders/:id/cancel', { schema: { params: idParam }, config }, async request =>
    write(request, () => cancelOrder(request.params.id)),
  );

  app.post(
    '/table-orders/:id/checkout',
    { schema: { params: idParam, body: checkoutRequest }, config },
    async request => write(request, actor => checkOut(actor, request.params.id, request.body)),
  );
};
