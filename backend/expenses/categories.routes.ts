import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { write } from '../core/http.ts';
import { idParam, maybe } from '../core/schema.ts';
import {
  addExpenseCategory,
  changeExpenseCategory,
  listExpenseCategories,
  removeExpenseCategory,
} from './categories.service.ts';

const categoryRequest = Type.Object({
  name: Type.String({ maxLength: 500 }),
  icon: maybe(Type.String({ maxLength: 20 })),
});

export const expenseCategoryRoutes: FastifyPluginAsyncTypebox = async app => {
  const managing = { rights: ['PAGE_EXPENSES'] } as const;

  app.get('/expense-categories', async () => listExpenseCategories());

  app.post(
    '/expense-categories',
    { schema: { body: categoryRequest }, config: { rights: ['ADD_SALE', 'PAGE_EXPENSES'] } },
    async request => write(request, () => addExpenseCategory(request.body)),
  );

  app.put(
    '/expense-categories/:id',
    { schema: { params: idParam, body: categoryRequest }, config: managing },
    async request => write(request, () => changeExpenseCategory(request.params.id, request.body)),
  );

  app.delete('/expense-categories/:id', { schema: { params: idParam }, config: managing }, async request =>
    write(request, () => removeExpenseCategory(request.params.id)),
  );
};
