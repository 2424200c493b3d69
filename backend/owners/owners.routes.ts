import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { actorOf, can, languageOf, sendFile, write } from '../core/http.ts';
import { amount, idParam, isoDate, language, maybe, rateOf } from '../core/schema.ts';
import { WORKBOOK_TYPE } from '../core/workbooks.ts';
import { allocateEarnings } from './allocation.service.ts';
import { availableToWithdraw, statementOf } from './capital.ts';
import { equityPdf, equityWorkbook } from './equity-files.ts';
import { dashboardSummary, equityStatement } from './equity.ts';
import { ownershipOf, saveRoster } from './roster.service.ts';
import { defaultOwner, getShareholder, listShareholders } from './shareholders.service.ts';
import {
  cancelTransaction,
  changeTransaction,
  listTransactions,
  recordTransaction,
  withdrawForAll,
} from './transactions.service.ts';

const capitalRequest = Type.Object({
  amount: Type.Number({ exclusiveMinimum: 0, maximum: 1e12 }),
  currencyMode: Type.String({ maxLength: 10 }),
  currencyRate: maybe(amount),
  rateOf,
  notes: maybe(Type.String({ maxLength: 2000 })),
  transactionDate: maybe(isoDate),
});
const id = Type.Integer({ minimum: 1 });
const transactionParams = Type.Object({ id, transactionId: id });
const period = { from: isoDate, to: isoDate };
const roster = Type.Array(
  Type.Object({
    id: Type.Union([id, Type.Null()]),
    name: Type.String({ maxLength: 255 }),
    ownershipPercentage: maybe(Type.Number({ minimum: 0, maximum: 100 })),
    active: Type.Boolean(),
  }),
  { maxItems: 1000 },
);
const rosterQuery = Type.Object({ known: Type.Optional(Type.String()) });
const equityPdfQuery = Type.Object({
  ...period,
  lang: language,
});

export const ownerRoutes: FastifyPluginAsyncTypebox = async app => {
  const path = '/accounting/shareholders';
  const owning = { rights: ['ADMIN'] } as const;
  const correcting = { rights: ['PAGE_PAYMENTS', 'PAGE_EXPENSES'] } as const;
  const reading = { rights: ['PAGE_PAYMENTS', 'PAGE_EXPENSES', 'PAGE_CASH_BOOK'] } as const;

  app.get(path, { config: reading }, async request => {
    const partners = listShareholders();
    if (can(actorOf(request), 'ADMIN')) return partners;
    return partners.map(({ id, name, active }) => ({ id, name, active }));
  });

  app.put(path, { schema: { querystring: rosterQuery, body: roster }, config: owning }, async request => {
    const entries = request.body.map(entry => ({ ownershipPercentage: null, ...entry }));
    return write(request, () => saveRoster(entries, request.query.known));
  });

  app.post(`${path}/default-owner`, { config: owning }, async request =>
    write(request, () => defaultOwner(languageOf(request))),
  );

  app.get(`${path}/available-to-withdraw/breakdown`, { config: owning }, async () => availableToWithdraw());

  app.get(`${path}/dashboard-summary`, { config: owning }, async () => dashboardSummary());

  const ofPeriod = { schema: { querystring: Type.Object(period) }, config: owning };
  app.get(`${path}/equity-statement`, ofPeriod, async request => equityStatement(request.query));

  app.get(`${path}/equity-statement/export-excel`, ofPeriod, async (request, reply) => {
    const workbook = await equityWorkbook(request.query, languageOf(request));
    return sendFile(reply, 'partner-equity-statement.xlsx', WORKBOOK_TYPE, workbook);
  });

  app.get(
    `${path}/equity-statement/export-pdf`,
    { schema: { querystring: equityPdfQuery }, config: owning },
    async ({ query }, reply) => reply.type('application/pdf').send(await equityPdf(query, query.lang)),
  );

  app.get(`${path}/:id/ownership-history`, { schema: { params: idParam }, config: owning }, async request =>
    ownershipOf(getShareholder(request.params.id).id),
  );

  app.post(
    `${path}/:id/retained-earnings-allocation`,
    { schema: { params: idParam, body: capitalRequest }, config: owning },
    async request => write(request, actor => allocateEarnings(actor, request.params.id, request.body)),
  );

  app.get(
    `${path}/:id/statement`,
    { schema: { params: idParam, querystring: Type.Object(period) }, config: owning },
    async request => statementOf(request.params.id, request.query, languageOf(request)),
  );

  app.post(
    `${path}/:id/contributions`,
    { schema: { params: idParam, body: capitalRequest }, config: owning },
    async request =>
      write(request, actor => recordTransaction(actor, request.params.id, 'CONTRIBUTION', request.body)),
  );

  app.post(
    `${path}/:id/withdrawals`,
    { schema: { params: idParam, body: capitalRequest }, config: owning },
    async request =>
      write(request, actor => recordTransaction(actor, request.params.id, 'WITHDRAWAL', request.body)),
  );

  app.post(`${path}/withdrawals/split`, { schema: { body: capitalRequest }, config: owning }, async request =>
    write(request, actor => withdrawForAll(actor, request.body)),
  );

  app.get(
    `${path}/transactions`,
    {
      schema: {
        querystring: Type.Object({ ...period, includeCancelled: Type.Optional(Type.String()) }),
      },
      config: reading,
    },
    async ({ query }) => listTransactions(query.from, query.to, query.includeCancelled === 'true'),
  );

  app.put(
    `${path}/:id/transactions/:transactionId`,
    {
      schema: {
        params: transactionParams,
        body: Type.Object({ ...capitalRequest.properties, shareholderId: id }),
      },
      config: correcting,
    },
    async request => write(request, actor => changeTransaction(actor, request.params, request.body)),
  );

  app.post(
    `${path}/:id/transactions/:transactionId/cancel`,
    {
      schema: { params: transactionParams, body: Type.Object({ reason: Type.String({ maxLength: 2000 }) }) },
      config: correcting,
    },
    async request => write(request, actor => cancelTransaction(actor, request.params, request.body.reason)),
  );
};
