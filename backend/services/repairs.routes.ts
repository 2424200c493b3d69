import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { repairStatuses } from '../../domain/records/repair-ticket.ts';
import { write } from '../core/http.ts';
import { amount, idParam, isoDate, maybe, pageQuery } from '../core/schema.ts';
import {
  addTicket,
  changeTicket,
  getTicket,
  listTickets,
  removeTicket,
  repairStats,
  setTicketStatus,
} from './repairs.service.ts';

const text = (maxLength: number) => maybe(Type.String({ maxLength }));
const status = Type.Union(repairStatuses.map(name => Type.Literal(name)));
const ticketRequest = Type.Object({
  customerName: Type.String({ maxLength: 200 }),
  customerPhone: text(50),
  deviceBrand: text(100),
  deviceModel: text(100),
  deviceSerial: text(100),
  reportedFault: text(2000),
  accessories: text(100),
  conditionNotes: text(2000),
  estimatedCost: maybe(amount),
  depositAmount: maybe(amount),
  currencyMode: text(10),
  technician: text(100),
  promisedAt: maybe(isoDate),
  diagnosisNotes: text(2000),
  workDone: text(2000),
});
const listQuery = Type.Object({
  ...pageQuery,
  status: Type.Optional(status),
  from: Type.Optional(isoDate),
  to: Type.Optional(isoDate),
  search: Type.Optional(Type.String({ maxLength: 200 })),
  overdue: Type.Optional(Type.Literal('true')),
});

export const repairRoutes: FastifyPluginAsyncTypebox = async app => {
  const config = { rights: ['PAGE_REPAIR'] } as const;
  const byId = { schema: { params: idParam }, config };

  app.get('/repair-tickets', { schema: { querystring: listQuery }, config }, async ({ query }) =>
    listTickets({ ...query, overdue: query.overdue === 'true' }),
  );
  app.get('/repair-tickets/stats', { config }, async () => repairStats());
  app.get('/repair-tickets/:id/receipt', byId, async ({ params }) => getTicket(params.id));
  app.post('/repair-tickets', { schema: { body: ticketRequest }, config }, async request =>
    write(request, () => addTicket(request.body)),
  );
  app.put(
    '/repair-tickets/:id',
    { schema: { params: idParam, body: ticketRequest }, config },
    async request => write(request, () => changeTicket(request.params.id, request.body)),
  );
  app.put(
    '/repair-tickets/:id/status',
    { schema: { params: idParam, body: Type.Object({ status }) }, config },
    async request => write(request, () => setTicketStatus(request.params.id, request.body.status)),
  );
  app.delete('/repair-tickets/:id', byId, async request =>
    write(request, () => removeTicket(request.params.id)),
  );
};
