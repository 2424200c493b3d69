import type { FastifyPluginAsyncTypebox } from '@fastify/type-provider-typebox';
import { notificationSummary } from './notifications.service.ts';

export const notificationRoutes: FastifyPluginAsyncTypebox = async app => {
  app.get('/notifications/summary', async () => notificationSummary());
};
