import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { write } from '../core/http.ts';
import { idParam, maybe } from '../core/schema.ts';
import { addCategory, archiveCategory, changeCategory, listCategories } from './categories.service.ts';

const categoryRequest = Type.Object({
  name: Type.String({ maxLength: 100 }),
  description: maybe(Type.String({ maxLength: 500 })),
});

export const categoryRoutes: FastifyPluginAsyncTypebox = async app => {
  const config = { rights: ['PAGE_CATEGORIES', 'PAGE_PRODUCTS'] } as const;

  app.get('/categories', async () => listCategories());

  app.post('/categories', { schema: { body: categoryRequest }, config }, async request =>
    write(request, () => addCategory(request.body)),
  );

  app.put('/categories/:id', { schema: { params: idParam, body: categoryRequest }, config }, async request =>
    write(request, () => changeCategory(request.params.id, request.body)),
  );

  app.delete('/categories/:id', { schema: { params: idParam }, config }, async request =>
    write(request, actor => archiveCategory(actor, request.params.id)),
  );
};
