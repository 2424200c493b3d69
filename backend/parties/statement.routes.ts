import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { isoDate } from '../core/schema.ts';
import { readStatement } from './statement.service.ts';

const query = {
  startDate: isoDate,
  endDate: isoDate,
  includeCancelled: Type.Boolean({ default: false }),
  fullItems: Type.Boolean({ default: false }),
};

export const statementRoutes: FastifyPluginAsyncTypebox = async app => {
  app.get(
    '/reports/client-statement/detailed',
    {
      schema: { querystring: Type.Object({ clientId: Type.Integer(), ...query }) },
      config: { rights: ['PAGE_ACCOUNT_STATEMENT', 'PAGE_CLIENTS'] },
    },
    async request => readStatement('client', request.query.clientId, request.query),
  );
  app.get(
    '/reports/supplier-statement/detailed',
    {
      schema: { querystring: Type.Object({ supplierId: Type.Integer(), ...query }) },
      config: { rights: ['PAGE_ACCOUNT_STATEMENT', 'PAGE_SUPPLIERS'] },
    },
    async request => readStatement('supplier', request.query.supplierId, request.query),
  );
};
