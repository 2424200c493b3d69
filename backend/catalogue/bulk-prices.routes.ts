import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { maybe } from '../core/schema.ts';
import { previewBulkPrices, updateBulkPrices } from './bulk-prices.service.ts';

const id = Type.Integer({ minimum: 1 });
const amount = Type.Number({ minimum: -1e12, maximum: 1e12 });

const body = Type.Object({
  categoryId: maybe(id),
  productIds: maybe(Type.Array(id)),
  basis: Type.Union([Type.Literal('COST'), Type.Literal('CURRENT_PRICE')]),
  mode: Type.Union([Type.Literal('PERCENTAGE'), Type.Literal('FIXED'), Type.Literal('SET_TO')]),
  isPercentage: Type.Boolean(),
  amount: Type.Optional(amount),
  adjustments: Type.Optional(Type.Record(Type.String(), amount)),
});

export const bulkPriceRoutes: FastifyPluginAsyncTypebox = async app => {
  const options = { schema: { body }, config: { rights: ['ADMIN'] } } as const;

  app.post('/products/bulk-price-update/preview', options, async request => previewBulkPrices(request.body));

  app.post('/products/bulk-price-update', options, async request => updateBulkPrices(request, request.body));
};
