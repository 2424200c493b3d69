import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import type { ServerInfo } from '../../domain/records/terminal.ts';
import { actorOf, outcomeOf, write } from '../core/http.ts';
import { idParam, localDateTime, pageQuery } from '../core/schema.ts';
import { auditLog } from './audit-log.service.ts';
import { setTime } from './clock.service.ts';
import { localAddresses } from './server-info.ts';
import { listTerminals, removeTerminal, renameTerminal } from './terminals.service.ts';

const auditQuery = Type.Object({
  entityType: Type.String({ maxLength: 50 }),
  entityId: Type.Integer(),
  ...pageQuery,
});
const keyParam = Type.Object({ key: Type.String({ maxLength: 100 }) });
const rename = Type.Object({ name: Type.String({ maxLength: 100 }) });

export const systemRoutes: FastifyPluginAsyncTypebox = async app => {
  const config = { rights: ['ADMIN'] } as const;

  app.get('/pos/server-info', async (request): Promise<ServerInfo> => ({
    ipAddresses: localAddresses(),
    port: request.socket.localPort!,
  }));

  app.put('/clock', { schema: { body: Type.Object({ time: localDateTime }) }, config }, async request =>
    write(request, actor => setTime(actor, request.body.time)),
  );

  app.get('/terminal-devices', { config }, async () => listTerminals());

  app.put(
    '/terminal-devices/:id/name',
    { schema: { params: idParam, body: rename }, config },
    async request => write(request, () => renameTerminal(request.params.id, request.body.name)),
  );

  app.delete('/terminal-devices/:id', { schema: { params: idParam }, config }, async request =>
    write(request, () => removeTerminal(request.params.id)),
  );

  app.get('/audit-logs', { schema: { querystring: auditQuery } }, async request => {
    const { entityType, entityId, ...page } = request.query;
    return auditLog(actorOf(request), entityType, entityId, page);
  });

  app.get('/requests/:key', { schema: { params: keyParam } }, async request => outcomeOf(request.params.key));

  // Screens report what is used; this server keeps none of it.
  app.post('/usage/event', async (_request, reply) => reply.code(204).send());
};
