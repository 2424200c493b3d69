import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { write } from '../core/http.ts';
import { idParam, isoDate, maybe, pageQuery, rateOf } from '../core/schema.ts';
import { itemLedger } from './item-ledger.ts';
import { approve, expectedChanges } from './stocktake-approval.ts';
import { saveCounts } from './stocktake-counts.ts';
import {
  booksToCount,
  cancelSession,
  openSession,
  sessionText,
  sessions,
  takeOver,
} from './stocktake.service.ts';

const productId = Type.Integer({ minimum: 1 });
const counted = Type.Number({ minimum: 0, maximum: 1e9 });
const JSON_TEXT = 'application/json; charset=utf-8';
const MOST_PRODUCTS = 100_000;

const openRequest = Type.Object({
  note: maybe(Type.String({ maxLength: 500 })),
  currencyRate: maybe(Type.Number()),
  rateOf,
});
const countsRequest = Type.Object({
  since: Type.Integer({ minimum: 0 }),
  counts: Type.Array(
    Type.Object({
      productId,
      entries: Type.Record(Type.String({ pattern: '^(base|[1-9]\\d{0,15})$' }), counted, {
        additionalProperties: false,
      }),
      replaces: Type.Integer({ minimum: 0 }),
      secondsAgo: Type.Optional(Type.Number({ minimum: 0, maximum: 1e8 })),
      isAdded: Type.Optional(Type.Boolean()),
    }),
    { maxItems: MOST_PRODUCTS },
  ),
});
const submitRequest = Type.Object({
  items: Type.Array(Type.Object({ productId, actualQuantity: counted }), { maxItems: MOST_PRODUCTS }),
  currencyRate: maybe(Type.Number()),
  rateOf,
  revision: Type.Optional(Type.Integer({ minimum: 0 })),
});

export const stocktakeRoutes: FastifyPluginAsyncTypebox = async app => {
  const config = { rights: ['PAGE_STOCK_RECONCILIATION'] } as const;
  const one = { schema: { params: idParam }, config };

  app.get(
    '/stocktake-sessions',
    { schema: { querystring: Type.Object(pageQuery) }, config },
    async ({ query }) => sessions(query.page, query.size),
  );
  app.get('/stocktake-sessions/active', { config }, async (_request, reply) =>
    reply.type(JSON_TEXT).send(await sessionText(null)),
  );
  app.get('/stocktake-sessions/:id', one, async ({ params }, reply) =>
    reply.type(JSON_TEXT).send(await sessionText(params.id)),
  );

  app.post('/stocktake-sessions', { schema: { body: openRequest }, config }, async (request, reply) => {
    const books = await booksToCount();
    const { id } = await write(request, actor => openSession(actor, books, request.body.note));
    return reply.type(JSON_TEXT).send(await sessionText(id));
  });
  app.put(
    '/stocktake-sessions/:id/counts',
    { schema: { params: idParam, body: countsRequest }, config },
    async request => write(request, actor => saveCounts(actor, request.params.id, request.body)),
  );
  app.get('/stocktake-sessions/:id/changes', one, async ({ params }) => expectedChanges(params.id));
  app.post(
    '/stocktake-sessions/:id/submit',
    { schema: { params: idParam, body: submitRequest }, config },
    async request => write(request, actor => approve(actor, request.params.id, request.body)),
  );
  app.post('/stocktake-sessions/:id/cancel', one, async request =>
    write(request, () => cancelSession(request.params.id)),
  );
  app.post('/stocktake-sessions/:id/take-over', one, async (request, reply) => {
    const books = await booksToCount();
    const { id } = await write(request, actor => takeOver(actor, books, request.params.id));
    return reply.type(JSON_TEXT).send(await sessionText(id));
  });

  app.get(
    '/reports/item-ledger',
    {
      schema: { querystring: Type.Object({ productId, startDate: isoDate, endDate: isoDate }) },
      config: { rights: ['PAGE_ITEM_LEDGER'] },
    },
    async ({ query }) => itemLedger(query.productId, query.startDate, query.endDate),
  );
};
