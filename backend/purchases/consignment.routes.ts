import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { write } from '../core/http.ts';
import { amount, idParam, maybe } from '../core/schema.ts';
import {
  changeLot,
  finalizeSettlement,
  knownLot,
  listLots,
  receiveLot,
  settlementOf,
} from './consignment.service.ts';

const id = Type.Integer({ minimum: 1 });
const notes = maybe(Type.String({ maxLength: 1000 }));

const lotUpdate = {
  commissionType: Type.Enum(['PERCENTAGE', 'FIXED_PER_UNIT', 'FIXED_TOTAL']),
  commissionValue: amount,
  notes,
};
const lotItem = Type.Object({
  productId: id,
  packagingId: maybe(id),
  quantityReceived: Type.Number({ minimum: 0.001, maximum: 1e9 }),
  referencePrice: maybe(amount),
});
const lotRequest = Type.Object({
  ...lotUpdate,
  supplierId: id,
  items: Type.Array(lotItem, { maxItems: 1000 }),
});
const expense = Type.Object({
  expenseType: Type.Enum(['LOADING', 'TRANSPORT', 'STORAGE', 'OTHER']),
  amount: Type.Number({ minimum: 0.01, maximum: 1e12 }),
  notes,
});
const settlementRequest = Type.Object({ expenses: Type.Array(expense, { maxItems: 100 }) });

const config = { rights: ['PAGE_CONSIGNMENT'] as const };

export const consignmentRoutes: FastifyPluginAsyncTypebox = async app => {
  app.get(
    '/consignment/lots',
    { schema: { querystring: Type.Object({ supplierId: Type.Optional(id) }) }, config },
    async request => listLots(request.query.supplierId),
  );

  app.post('/consignment/lots', { schema: { body: lotRequest }, config }, async request =>
    write(
      request,
      actor => receiveLot(actor, request.body),
      () => knownLot(),
    ),
  );

  app.put(
    '/consignment/lots/:id',
    { schema: { params: idParam, body: Type.Object(lotUpdate) }, config },
    async request => write(request, () => changeLot(request.params.id, request.body)),
  );

  app.get(
    '/consignment/lots/:id/settlement/preview',
    { schema: { params: idParam }, config },
    async request => settlementOf(request.params.id),
  );

  app.post(
    '/consignment/lots/:id/settlement/finalize',
    { schema: { params: idParam, body: settlementRequest }, config },
    async request =>
      write(
        request,
        actor => finalizeSettlement(actor, request.params.id, request.body),
        () => knownLot(request.params.id),
      ),
  );
};
