import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { write } from '../core/http.ts';
import { quantity } from '../core/schema.ts';
import { manufacturableProducts, manufacture, recentOrders } from './manufacturing.service.ts';

const orderRequest = Type.Object({ productId: Type.Integer({ minimum: 1 }), quantityProduced: quantity });

export const manufacturingRoutes: FastifyPluginAsyncTypebox = async app => {
  const config = { rights: ['PAGE_MANUFACTURING'] } as const;

  app.get('/manufacturing', { config }, async () => recentOrders());

  app.get('/manufacturing/products', { config }, async () => manufacturableProducts());

  app.post('/manufacturing', { schema: { body: orderRequest }, config }, async request =>
    write(request, actor => manufacture(actor, request.body)),
  );
};
