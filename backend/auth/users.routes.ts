import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { actorOf, write } from '../core/http.ts';
import { idParam, stored } from '../core/schema.ts';
import { hashNewPassword, storePassword } from './auth.service.ts';
import { tokenOf } from './sessions.ts';
import {
  addUser,
  appearanceOf,
  checkMaySetPassword,
  grantPermissions,
  listPermissions,
  listUsers,
  saveAppearance,
} from './users.service.ts';

const password = Type.String({ maxLength: 200 });
const newUser = Type.Object({ username: Type.String({ maxLength: 100 }), password });
const colour = Type.String({ pattern: '^#[0-9a-fA-F]{6}$' });
const appearance = stored({
  mode: Type.Union([Type.Literal('classic'), Type.Literal('custom')]),
  primary: colour,
  accent: colour,
  surfaceOpacity: Type.Number({ minimum: 0.5, maximum: 1 }),
  blurPx: Type.Number({ minimum: 0, maximum: 20 }),
  radiusPx: Type.Number({ minimum: 0, maximum: 16 }),
});

export const userRoutes: FastifyPluginAsyncTypebox = async app => {
  const config = { rights: ['ADMIN'] } as const;

  app.get('/admin/users', { config }, async () => listUsers());

  app.get('/admin/users/permissions', { config }, async () => listPermissions());

  app.post('/admin/users', { schema: { body: newUser }, config }, async request => {
    const hashed = await hashNewPassword(request.body.password);
    return write(request, () => addUser(request.body.username, hashed));
  });

  app.put(
    '/admin/users/:id/permissions',
    { schema: { params: idParam, body: Type.Object({ permissionIds: Type.Array(Type.Integer()) }) }, config },
    async request => write(request, () => grantPermissions(request.params.id, request.body.permissionIds)),
  );

  app.put(
    '/admin/users/:id/password',
    { schema: { params: idParam, body: Type.Object({ newPassword: password }) }, config },
    async request => {
      const hashed = await hashNewPassword(request.body.newPassword);
      return write(request, actor => {
        checkMaySetPassword(actor, request.params.id);
        storePassword(request.params.id, hashed, tokenOf(request));
      });
    },
  );

  app.get('/appearance-settings', async request => appearanceOf(actorOf(request).id));

  app.put('/appearance-settings', { schema: { body: appearance } }, async request =>
    write(request, actor => saveAppearance(actor.id, request.body)),
  );

  app.delete('/appearance-settings', async request =>
    write(request, actor => saveAppearance(actor.id, null)),
  );
};
