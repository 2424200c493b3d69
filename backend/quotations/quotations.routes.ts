import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { QUOTATION_STATUSES } from '../../domain/records/quotation.ts';
import { write } from '../core/http.ts';
import { amount, idParam, isoDate, maybe, pageQuery, quantity, rateOf } from '../core/schema.ts';
import {
  addQuotation,
  getQuotation,
  listQuotations,
  removeQuotation,
  setQuotationStatus,
} from './quotations.service.ts';

const id = Type.Integer({ minimum: 1 });
const text = (maxLength: number) => maybe(Type.String({ maxLength }));
const status = Type.Union(QUOTATION_STATUSES.map(name => Type.Literal(name)));
const listQuery = Type.Object({
  ...pageQuery,
  status: Type.Optional(status),
  search: Type.Optional(Type.String({ maxLength: 200 })),
});
const quotationRequest = Type.Object({
  clientId: maybe(id),
  clientName: text(200),
  clientPhone: text(50),
  validityDate: maybe(isoDate),
  notes: text(2000),
  currencyMode: Type.String({ maxLength: 10 }),
  currencyRate: amount,
  rateOf,
  items: Type.Array(
    Type.Object({
      productId: maybe(id),
      description: Type.String({ minLength: 1, maxLength: 500 }),
      quantity,
      unitPrice: maybe(amount),
    }),
    { minItems: 1, maxItems: 1000 },
  ),
});

export const quotationRoutes: FastifyPluginAsyncTypebox = async app => {
  const config = { rights: ['PAGE_QUOTATIONS'] } as const;

  app.get('/quotations', { schema: { querystring: listQuery }, config }, async ({ query }) =>
    listQuotations(query),
  );

  app.get('/quotations/:id', { schema: { params: idParam }, config }, async ({ params }) =>
    getQuotation(params.id),
  );

  app.post('/quotations', { schema: { body: quotationRequest }, config }, async request =>
    write(request, actor => addQuotation(actor, request.body)),
  );

  app.put(
    '/quotations/:id/status',
    { schema: { params: idParam, body: Type.Object({ status }) }, config },
    async request =>
      write(request, actor => setQuotationStatus(actor, request.params.id, request.body.status)),
  );

  app.delete('/quotations/:id', { schema: { params: idParam }, config }, async request =>
    write(request, actor => removeQuotation(actor, request.params.id)),
  );
};
