import type { FastifyPluginAsyncTypebox } from '@fastify/type-provider-typebox';
import type { Health } from '../core/http.ts';

/** Phones with an older app are told to get the newest one. Raise it when their requests change. */
const OLDEST_PHONE_APP = '0.1.0';

export const healthRoutes =
  (health: Health): FastifyPluginAsyncTypebox =>
  async app => {
    app.get('/health', async (_request, reply) => {
      reply.header('Cache-Control', 'no-store');
      if (health.ready) return { status: 'UP' };
      return reply.code(503).send({ status: 'STARTING', schemaReady: health.schemaReady });
    });

    // Probed by many tills at once while they look for the shop's server: nothing here may take time.
    app.get('/pos/handshake', async () => ({
      reachable: true,
      mobileEnabled: true,
      minAppVersion: OLDEST_PHONE_APP,
    }));
  };
