import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { write } from '../core/http.ts';
import {
  addCurrency,
  describeCurrencies,
  removeCurrency,
  setRate,
  setSharedRate,
  sharedRate,
} from './currencies.service.ts';

const code = Type.String({ minLength: 1, maxLength: 10 });
const rate = Type.Number({ exclusiveMinimum: 0, maximum: 1e9 });
const params = Type.Object({ code });
const rateRequest = Type.Object({ rate });

export const currencyRoutes: FastifyPluginAsyncTypebox = async app => {
  const config = { rights: ['ADMIN'] } as const;

  app.get('/currencies', async () => describeCurrencies());

  app.post('/currencies', { schema: { body: Type.Object({ code, rate }) }, config }, async request =>
    write(request, () => addCurrency(request.body)),
  );

  app.put('/currencies/:code/rate', { schema: { params, body: rateRequest }, config }, async request =>
    write(request, () => setRate(request.params.code, request.body.rate)),
  );

  app.delete('/currencies/:code', { schema: { params }, config }, async request =>
    write(request, () => removeCurrency(request.params.code)),
  );

  app.get('/exchange-rate-settings', async () => sharedRate());

  app.put('/exchange-rate-settings', { schema: { body: rateRequest }, config }, async request =>
    write(request, () => setSharedRate(request.body.rate)),
  );
};
