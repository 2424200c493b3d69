import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { TYPED_REASONS } from '../../domain/stock-reasons.ts';
import { write } from '../core/http.ts';
import { idParam, isoDate, maybe, rateOf, viewingQuery } from '../core/schema.ts';
import { adjustStock, correctOpeningCount } from './adjustments.service.ts';
import { lossesAndGains, movementsOf, ownerWithdrawals } from './movements.ts';
import { takeGoods, undoWithdrawal } from './owner-goods.service.ts';

const productId = Type.Integer({ minimum: 1 });
const remarks = { note: maybe(Type.String({ maxLength: 500 })), currencyRate: maybe(Type.Number()), rateOf };

const adjustmentRequest = Type.Object({
  productId,
  quantityChange: Type.Number({ minimum: -1e9, maximum: 1e9 }),
  reason: Type.Union(TYPED_REASONS.map(reason => Type.Literal(reason))),
  ...remarks,
});
const countRequest = Type.Object({
  productId,
  countedQuantity: Type.Number({ minimum: 0, maximum: 1e9 }),
  expiryDate: maybe(isoDate),
  ...remarks,
});

const withdrawalRequest = Type.Object({
  shareholderId: Type.Integer({ minimum: 1 }),
  items: Type.Array(
    Type.Object({ productId, quantityChange: Type.Number({ minimum: -1e9, exclusiveMaximum: 0 }) }),
    { minItems: 1, maxItems: 1000 },
  ),
  ...remarks,
});

export const stockAdjustmentRoutes: FastifyPluginAsyncTypebox = async app => {
  const config = { rights: ['PAGE_PRODUCTS'] } as const;

  app.get(
    '/stock-adjustments',
    { schema: { querystring: Type.Object({ productId }) }, config },
    async ({ query }) => movementsOf(query.productId),
  );

  app.post('/stock-adjustments', { schema: { body: adjustmentRequest }, config }, async request =>
    write(request, actor => adjustStock(actor, request.body)),
  );

  app.get(
    '/stock-adjustments/range',
    {
      schema: { querystring: Type.Object({ start: isoDate, end: isoDate, ...viewingQuery }) },
      config: { rights: ['PAGE_REPORTS'], costs: true },
    },
    async ({ query }) => lossesAndGains(query.start, query.end, query),
  );

  app.post(
    '/stock-adjustments/opening-stock-correction',
    { schema: { body: countRequest }, config: { rights: ['ADMIN'] } },
    async request => write(request, actor => correctOpeningCount(actor, request.body)),
  );

  app.post(
    '/stock-adjustments/owner-withdrawal',
    { schema: { body: withdrawalRequest }, config: { rights: ['ADMIN'] } },
    async request => write(request, actor => takeGoods(actor, request.body)),
  );

  app.get(
    '/stock-adjustments/owner-withdrawals',
    {
      schema: { querystring: Type.Object({ from: Type.Optional(isoDate), to: Type.Optional(isoDate) }) },
      config: { rights: ['PAGE_EXPENSES'] },
    },
    async ({ query }) => ownerWithdrawals(query.from, query.to),
  );

  app.post(
    '/stock-adjustments/:id/undo-owner-withdrawal',
    { schema: { params: idParam }, config: { rights: ['PAGE_EXPENSES'] } },
    async request => write(request, actor => undoWithdrawal(actor, request.params.id)),
  );
};
