import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { actorOf, write } from '../core/http.ts';
import { amount, idParam, isoDate, maybe, rateOf } from '../core/schema.ts';
import { creditLine } from '../sales/lines.ts';
import { payWorker, workerStatement, workersSummary } from './commissions.service.ts';
import { addWorker, changeWorker, listWorkers, workerChoices, workerLogins } from './workers.service.ts';

const id = Type.Integer({ minimum: 1 });
const workerRequest = Type.Object({
  name: Type.String({ maxLength: 100 }),
  serviceRate: Type.Number(),
  goodsRate: Type.Number(),
  userId: Type.Union([id, Type.Null()]),
  active: Type.Boolean(),
  daysOff: Type.Optional(Type.String({ pattern: '^([1-7](,[1-7]){0,6})?$' })),
});
const payment = Type.Object({
  amount: Type.Number({ minimum: 0.01, maximum: 1e12 }),
  currencyMode: Type.String({ maxLength: 10 }),
  currencyRate: amount,
  rateOf,
  notes: Type.Optional(Type.String({ maxLength: 200 })),
});
const period = Type.Object({ from: isoDate, to: isoDate });

export const workerRoutes: FastifyPluginAsyncTypebox = async app => {
  const config = { rights: ['PAGE_WORKERS'] } as const;

  app.get('/workers/picker', async request => workerChoices(actorOf(request)));
  app.get('/workers', { config }, async () => listWorkers());
  app.get('/workers/logins', { config }, async () => workerLogins());
  app.get('/workers/summary', { schema: { querystring: period }, config }, async request =>
    workersSummary(request.query),
  );
  app.get(
    '/workers/:id/statement',
    { schema: { params: idParam, querystring: period }, config },
    async request => workerStatement(request.params.id, request.query),
  );

  app.post('/workers', { schema: { body: workerRequest }, config }, async request =>
    write(request, () => addWorker(request.body)),
  );
  app.put('/workers/:id', { schema: { params: idParam, body: workerRequest }, config }, async request =>
    write(request, () => changeWorker(request.params.id, request.body)),
  );
  app.post('/workers/:id/payments', { schema: { params: idParam, body: payment }, config }, async request =>
    write(request, actor => payWorker(actor, request.params.id, request.body)),
  );
  app.put(
    '/workers/sale-lines/:id/worker',
    { schema: { params: idParam, body: Type.Object({ workerId: maybe(id) }) }, config },
    async request => write(request, () => creditLine(request.params.id, request.body.workerId ?? null)),
  );
};
