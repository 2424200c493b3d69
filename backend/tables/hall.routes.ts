import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { MAX_TABLE_COUNT } from '../../domain/records/table-order.ts';
import { write } from '../core/http.ts';
import { localDateTime } from '../core/schema.ts';
import {
  endReservation,
  placeTables,
  reserveTable,
  saveTableCount,
  setUpTables,
  tableLayout,
} from './layout.service.ts';

const label = Type.String({ minLength: 1, maxLength: 100 });
const atMost = (maximum: number) => Type.Integer({ minimum: 0, maximum });
const tableList = { maxItems: MAX_TABLE_COUNT };
const setup = Type.Object({
  label,
  seats: Type.Integer({ minimum: 1, maximum: 12 }),
  shape: Type.Enum(['SQUARE', 'ROUND']),
});
const position = Type.Object({ label, x: atMost(1000), y: atMost(8000), rotation: Type.Enum([0, 90]) });
const reservationFields = {
  name: Type.String({ minLength: 1, maxLength: 100 }),
  phone: Type.Union([Type.String({ maxLength: 30 }), Type.Null()], { default: null }),
  time: Type.Union([localDateTime, Type.Null()], { default: null }),
  note: Type.Union([Type.String({ maxLength: 200 }), Type.Null()], { default: null }),
};
const reservation = Type.Object(reservationFields);
const booking = Type.Object({
  ...reservationFields,
  replaces: Type.Optional(Type.Union([reservation, Type.Null()])),
});

const config = { rights: ['PAGE_TABLE_ORDERS'] } as const;
const readable = { rights: ['PAGE_TABLE_ORDERS', 'PAGE_QUICK_SALE'] } as const;

export const hallRoutes: FastifyPluginAsyncTypebox = async app => {
  app.get('/table-orders/layout', { config: readable }, async () => tableLayout());

  const count = Type.Integer({ minimum: 1, maximum: MAX_TABLE_COUNT });
  app.put(
    '/table-orders/layout',
    { schema: { body: Type.Object({ tableCount: count }) }, config },
    async request => write(request, () => saveTableCount(request.body.tableCount)),
  );

  app.put(
    '/table-orders/layout/tables',
    { schema: { body: Type.Object({ tables: Type.Array(setup, tableList) }) }, config },
    async request => write(request, () => setUpTables(request.body.tables)),
  );

  app.put(
    '/table-orders/layout/positions',
    { schema: { body: Type.Object({ positions: Type.Array(position, tableList) }) }, config },
    async request => write(request, () => placeTables(request.body.positions)),
  );

  const params = Type.Object({ label });
  app.post(
    '/table-orders/layout/tables/:label/reservation',
    { schema: { params, body: booking }, config },
    async request => write(request, () => reserveTable(request.params.label, request.body)),
  );

  app.delete(
    '/table-orders/layout/tables/:label/reservation',
    { schema: { params, querystring: Type.Object({ name: Type.Optional(Type.String()) }) }, config },
    async request => write(request, () => endReservation(request.params.label, request.query.name)),
  );
};
