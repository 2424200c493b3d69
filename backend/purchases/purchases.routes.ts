import { type FastifyPluginAsyncTypebox, type TString, Type } from '@fastify/type-provider-typebox';
import { languageOf, write } from '../core/http.ts';
import {
  amount,
  idParam,
  isoDate,
  localDateTime,
  maybe,
  pageQuery,
  quantity,
  rateOf,
} from '../core/schema.ts';
import { OWE } from '../core/rights.ts';
import { buy } from './buy.ts';
import { cancelPurchase, previewReturn, returnItems } from './cancel-and-return.ts';
import { editPurchase } from './edit.ts';
import {
  getPurchase,
  lastPaid,
  listPurchases,
  returnableItems,
  totalOfPurchases,
  unpaidPurchases,
} from './read.ts';

const id = Type.Integer({ minimum: 1 });

/** A field that somebody emptied may come as an empty text. */
const emptied = (text: TString) => maybe(Type.Union([text, Type.Literal('')]));

const extraCost = {
  label: Type.String({ minLength: 1, maxLength: 255 }),
  amount: Type.Number({ exclusiveMinimum: 0, maximum: 1e12 }),
};
const line = {
  productId: Type.Union([id, Type.Null()]),
  customName: maybe(Type.String({ maxLength: 255 })),
  quantity,
  costPerItem: amount,
  costPerItemNative: maybe(amount),
  packagingId: maybe(id),
  expiryDate: emptied(isoDate),
};
const sellingPrice = {
  sellingPriceOverride: maybe(amount),
  sellingPriceNative: maybe(amount),
  sellingPriceCurrency: maybe(Type.String({ maxLength: 10 })),
};
const document = {
  supplierId: maybe(id),
  notes: maybe(Type.String({ maxLength: 1000 })),
  purchaseDate: emptied(localDateTime),
  currencyMode: Type.String({ maxLength: 10 }),
  currencyRate: amount,
  rateOf,
  paidAmount: maybe(amount),
  discountType: Type.Enum(['NONE', 'PERCENTAGE', 'FIXED']),
  discountValue: maybe(amount),
};
const purchaseRequest = Type.Object({
  ...document,
  shiftId: maybe(id),
  amountToPay: maybe(amount),
  extraCosts: maybe(Type.Array(Type.Object(extraCost), { maxItems: 100 })),
  items: Type.Array(Type.Object({ ...line, ...sellingPrice }), { maxItems: 1000 }),
});
const editRequest = Type.Object({
  revisionCount: maybe(Type.Integer()),
  ...document,
  extraCosts: Type.Array(Type.Object({ ...extraCost, id: maybe(id) }), { maxItems: 100 }),
  items: Type.Array(Type.Object({ ...line, id: maybe(id) }), { maxItems: 1000 }),
});
const cancelRequest = Type.Object({ backdateToOriginal: Type.Optional(Type.Boolean()) });
const returnRequest = Type.Object({
  reason: maybe(Type.String({ maxLength: 500 })),
  items: Type.Array(Type.Object({ purchaseItemId: id, quantity }), { maxItems: 1000 }),
  offDebt: maybe(Type.Boolean()),
});
const listQuery = Type.Object({
  ...pageQuery,
  supplierId: Type.Optional(id),
  startDate: Type.Optional(isoDate),
  endDate: Type.Optional(isoDate),
  includeCancelReversals: Type.Optional(Type.Boolean()),
});
const totalQuery = Type.Object({
  supplierId: Type.Optional(id),
  displayCurrency: Type.Optional(Type.String({ maxLength: 10 })),
  todaysRate: Type.Optional(amount),
});

const reads = { rights: [...OWE, 'PAGE_CASH_BOOK', 'PAGE_ACCOUNTING'] as const };
const writes = { rights: ['PAGE_PURCHASES'] as const };

export const purchaseRoutes: FastifyPluginAsyncTypebox = async app => {
  app.post('/purchases', { schema: { body: purchaseRequest }, config: writes }, async request =>
    write(request, actor => buy(actor, request.body)),
  );

  app.get('/purchases', { schema: { querystring: listQuery }, config: reads }, async request =>
    listPurchases(request.query),
  );

  app.get(
    '/purchases/unpaid',
    { schema: { querystring: Type.Object({ supplierId: id }) }, config: { rights: OWE } },
    async request => unpaidPurchases(request.query.supplierId),
  );

  app.get(
    '/purchases/total-amount',
    { schema: { querystring: totalQuery }, config: { rights: OWE } },
    async request => totalOfPurchases(request.query),
  );

  app.get('/purchases/last-paid', { config: { ...writes, costs: true } }, async () => lastPaid());

  app.get('/purchases/:id', { schema: { params: idParam }, config: reads }, async request =>
    getPurchase(request.params.id),
  );

  app.put(
    '/purchases/:id',
    { schema: { params: idParam, body: editRequest }, config: writes },
    async request =>
      write(request, actor => editPurchase(actor, request.params.id, request.body, languageOf(request))),
  );

  app.post(
    '/purchases/:id/cancel',
    { schema: { params: idParam, body: cancelRequest }, config: writes },
    async request => write(request, actor => cancelPurchase(actor, request.params.id, request.body)),
  );

  app.get('/purchases/:id/returnable-items', { schema: { params: idParam }, config: writes }, async request =>
    returnableItems(request.params.id),
  );

  app.post(
    '/purchases/:id/return/preview',
    { schema: { params: idParam, body: returnRequest }, config: writes },
    async request => previewReturn(request.params.id, request.body),
  );
  app.post(
    '/purchases/:id/return',
    { schema: { params: idParam, body: returnRequest }, config: writes },
    async request => write(request, actor => returnItems(actor, request.params.id, request.body)),
  );
};
