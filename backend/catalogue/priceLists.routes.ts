import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { write } from '../core/http.ts';
import { maybe } from '../core/schema.ts';
import { removePrice, setPrice } from './prices.ts';

const id = Type.Integer({ minimum: 1 });
const priceRequest = Type.Object({
  packagingId: id,
  price: Type.Number(),
  currency: maybe(Type.String({ maxLength: 10 })),
});

export const priceListRoutes: FastifyPluginAsyncTypebox = async app => {
  const prices = { rights: ['PAGE_PRICE_LISTS', 'PAGE_PRODUCTS', 'PAGE_PURCHASES'] } as const;

  app.put(
    '/price-lists/:listId/packagings',
    { schema: { params: Type.Object({ listId: id }), body: priceRequest }, config: prices },
    async request => write(request, () => setPrice(request.params.listId, request.body)),
  );

  app.delete(
    '/price-lists/:listId/packagings/:packagingId',
    { schema: { params: Type.Object({ listId: id, packagingId: id }) }, config: prices },
    async request => write(request, () => removePrice(request.params.listId, request.params.packagingId)),
  );
};
