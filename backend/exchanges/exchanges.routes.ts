import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { write } from '../core/http.ts';
import { amount, isoDate, maybe } from '../core/schema.ts';
import { addExchange, listExchanges, previewExchange } from './exchanges.service.ts';

const money = Type.Number({ minimum: 0.01, maximum: 1e12 });
const currency = Type.String({ maxLength: 10 });
const exchangeRequest = Type.Object({
  fromCurrency: currency,
  fromAmount: money,
  fromRate: maybe(amount),
  toCurrency: currency,
  toAmount: money,
  toRate: maybe(amount),
  note: maybe(Type.String({ maxLength: 500 })),
});
const period = Type.Object({ from: Type.Optional(isoDate), to: Type.Optional(isoDate) });

export const exchangeRoutes: FastifyPluginAsyncTypebox = async app => {
  app.get(
    '/currency-exchanges',
    {
      schema: { querystring: period },
      config: { rights: ['PAGE_CURRENCY_EXCHANGE', 'PAGE_ACCOUNTING', 'PAGE_CASH_BOOK'] },
    },
    async request => listExchanges(request.query),
  );

  app.post(
    '/currency-exchanges/preview',
    {
      schema: { body: exchangeRequest },
      config: { rights: ['PAGE_CURRENCY_EXCHANGE', 'PAGE_ACCOUNTING'] },
    },
    async request => previewExchange(request.body),
  );

  app.post(
    '/currency-exchanges',
    {
      schema: { body: exchangeRequest },
      config: { rights: ['PAGE_CURRENCY_EXCHANGE', 'PAGE_ACCOUNTING'] },
    },
    async request => write(request, actor => addExchange(actor, request.body)),
  );
};
