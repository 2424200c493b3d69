import type { FastifyPluginAsyncTypebox } from '@fastify/type-provider-typebox';
import { actorOf } from '../core/http.ts';
import { workerChoices } from './workers.service.ts';

export const workerRoutes: FastifyPluginAsyncTypebox = async app => {
  app.get('/workers/picker', async request => workerChoices(actorOf(request)));
};
