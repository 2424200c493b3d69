import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { actorOf } from '../core/http.ts';
import { changeOwnPassword, refreshSession, signIn } from './auth.service.ts';
import { endSession, tokenOf } from './sessions.ts';

const credentials = Type.Object({
  username: Type.String({ minLength: 1, maxLength: 100 }),
  password: Type.String({ minLength: 1, maxLength: 200 }),
});
const passwordChange = Type.Object({
  currentPassword: Type.String({ maxLength: 200 }),
  newPassword: Type.String({ maxLength: 200 }),
});

export const authRoutes: FastifyPluginAsyncTypebox = async app => {
  app.post('/auth/login', { schema: { body: credentials }, config: { open: true } }, async request =>
    signIn(request.body.username, request.body.password, request.ip),
  );

  app.post('/auth/refresh', async request => refreshSession(actorOf(request), tokenOf(request)));

  app.post('/auth/logout', async request => {
    endSession(tokenOf(request));
    return {};
  });

  app.post('/auth/change-password', { schema: { body: passwordChange } }, async request => {
    const { currentPassword, newPassword } = request.body;
    await changeOwnPassword(actorOf(request), currentPassword, newPassword, tokenOf(request), request.ip);
    return {};
  });
};
