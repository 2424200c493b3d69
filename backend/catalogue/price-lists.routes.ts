import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { write } from '../core/http.ts';
import { GOODS } from '../core/rights.ts';
import { idParam, maybe } from '../core/schema.ts';
import {
  addPriceList,
  changePriceList,
  getPriceList,
  listPriceLists,
  pricesOfList,
  pricesOfProduct,
  removePriceList,
} from './price-lists.service.ts';
import { removePrice, setPrice } from './prices.ts';

const id = Type.Integer({ minimum: 1 });
const listRequest = Type.Object({
  nameEn: Type.String({ maxLength: 100 }),
  nameAr: Type.String({ maxLength: 100 }),
  description: maybe(Type.String({ maxLength: 500 })),
  isDefault: maybe(Type.Boolean()),
});
const priceRequest = Type.Object({
  packagingId: id,
  price: Type.Number(),
  currency: maybe(Type.String({ maxLength: 10 })),
});

export const priceListRoutes: FastifyPluginAsyncTypebox = async app => {
  const lists = { rights: ['PAGE_PRICE_LISTS'] } as const;
  const prices = { rights: ['PAGE_PRICE_LISTS', 'PAGE_PRODUCTS', 'PAGE_PURCHASES'] } as const;
  const ofList = { params: idParam };

  app.get('/price-lists', { config: { rights: [...GOODS, 'PAGE_CLIENTS'] } }, async () => listPriceLists());
  app.get('/price-lists/by-product/:id', { schema: ofList, config: { rights: GOODS } }, async ({ params }) =>
    pricesOfProduct(params.id),
  );
  app.get('/price-lists/:id', { schema: ofList, config: { rights: GOODS } }, async ({ params }) =>
    getPriceList(params.id),
  );

  app.post('/price-lists', { schema: { body: listRequest }, config: lists }, async request =>
    write(request, () => addPriceList(request.body)),
  );

  app.put('/price-lists/:id', { schema: { ...ofList, body: listRequest }, config: lists }, async request =>
    write(request, () => changePriceList(request.params.id, request.body)),
  );

  app.delete('/price-lists/:id', { schema: ofList, config: lists }, async request =>
    write(request, () => removePriceList(request.params.id)),
  );

  app.get('/price-lists/:id/packagings', { schema: ofList, config: { rights: GOODS } }, async ({ params }) =>
    pricesOfList(params.id),
  );

  app.put(
    '/price-lists/:id/packagings',
    { schema: { ...ofList, body: priceRequest }, config: prices },
    async request => write(request, () => setPrice(request.params.id, request.body)),
  );

  app.delete(
    '/price-lists/:id/packagings/:packagingId',
    { schema: { params: Type.Object({ id, packagingId: id }) }, config: prices },
    async request => write(request, () => removePrice(request.params.id, request.params.packagingId)),
  );
};
