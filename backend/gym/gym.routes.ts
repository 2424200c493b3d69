import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { write } from '../core/http.ts';
import { amount, idParam, isoDate, maybe, rateOf } from '../core/schema.ts';
import { accompanySales } from '../sales/companions.ts';
import { checkIn, checkInsToday, checkOut } from './check-ins.ts';
import { readDashboard } from './dashboard.ts';
import { cancel, freeze, unfreeze, whileRenewalsWait } from './freezing.ts';
import { getMember, listMembers, readMembers, saveProfile } from './members.ts';
import { addPlan, changePlan, listPlans } from './plans.ts';
import { knownMembership, subscribe } from './selling.ts';

const id = Type.Integer({ minimum: 1 });
const text = (maxLength: number) => maybe(Type.String({ maxLength }));
const orEmpty = maybe(Type.Union([isoDate, Type.Literal('')]));

const planRequest = Type.Object({
  name: Type.String({ maxLength: 100 }),
  durationValue: Type.Number(),
  durationUnit: Type.Enum(['MONTH', 'DAY']),
  visitLimit: Type.Union([Type.Number(), Type.Null()], { default: null }),
  price: Type.Number(),
  freezeDaysAllowed: Type.Number(),
  maxFreezes: Type.Number(),
  graceDays: Type.Number(),
  active: Type.Boolean(),
});
const subscriptionRequest = Type.Object({
  clientId: id,
  planId: id,
  startDate: orEmpty,
  fromPreviousEnd: Type.Boolean(),
  paidAmount: amount,
  currencyMode: Type.String({ maxLength: 10 }),
  currencyRate: amount,
  rateOf,
  shiftId: maybe(id),
  notes: Type.Optional(Type.String({ maxLength: 500 })),
  confirmActive: Type.Optional(Type.Boolean()),
});
const reason = Type.String({ maxLength: 500 });
const override = Type.Optional(Type.Boolean());
const profileRequest = Type.Object({
  name: text(255),
  phone: text(30),
  address: text(500),
  birthDate: orEmpty,
  gender: maybe(Type.Enum(['MALE', 'FEMALE'])),
  emergencyName: text(255),
  emergencyPhone: text(50),
  healthNotes: text(1000),
  notes: text(1000),
});
const memberQuery = Type.Object({
  search: Type.Optional(Type.String({ maxLength: 200 })),
  status: Type.Optional(Type.Enum(['ACTIVE', 'EXPIRING', 'EXPIRED', 'FROZEN', 'DEBT'])),
  limit: Type.Optional(Type.Integer({ minimum: 1, maximum: 1000 })),
});

export const gymRoutes: FastifyPluginAsyncTypebox = async app => {
  accompanySales(whileRenewalsWait);
  const path = '/subscriptions';
  const config = { rights: ['PAGE_SUBSCRIPTIONS'] } as const;
  const ofId = { params: idParam };

  app.get(`${path}/plans`, { config }, async () => listPlans());

  app.post(`${path}/plans`, { config, schema: { body: planRequest } }, async request =>
    write(request, () => addPlan(request.body)),
  );

  app.put(`${path}/plans/:id`, { config, schema: { ...ofId, body: planRequest } }, async request =>
    write(request, () => changePlan(request.params.id, request.body)),
  );

  app.post(path, { config, schema: { body: subscriptionRequest } }, async request =>
    write(
      request,
      actor => subscribe(actor, request.body),
      () => knownMembership(request.body),
    ),
  );

  app.post(
    `${path}/:id/freeze`,
    { config, schema: { ...ofId, body: Type.Object({ reason, override }) } },
    async request => write(request, actor => freeze(actor, request.params.id, request.body)),
  );

  app.post(`${path}/:id/unfreeze`, { config, schema: ofId }, async request =>
    write(request, actor => unfreeze(actor, request.params.id)),
  );

  app.post(
    `${path}/:id/cancel`,
    { config, schema: { ...ofId, body: Type.Object({ reason }) } },
    async request => write(request, actor => cancel(actor, request.params.id, request.body.reason)),
  );

  app.get(`${path}/members`, { config, schema: { querystring: memberQuery } }, async request =>
    request.query.limit ? listMembers(request.query) : readMembers(request.query),
  );

  app.get(`${path}/members/:id`, { config, schema: ofId }, async request => getMember(request.params.id));

  app.put(
    `${path}/members/:id/profile`,
    { config, schema: { ...ofId, body: profileRequest } },
    async request => write(request, () => saveProfile(request.params.id, request.body)),
  );

  app.post(
    `${path}/check-ins`,
    { config, schema: { body: Type.Object({ clientId: id, override }) } },
    async request => write(request, actor => checkIn(actor, request.body.clientId, !!request.body.override)),
  );

  app.get(`${path}/check-ins`, { config }, async () => checkInsToday());

  app.post(`${path}/check-ins/:id/check-out`, { config, schema: ofId }, async request =>
    write(request, () => checkOut(request.params.id)),
  );

  app.get(`${path}/dashboard`, { config }, async () => readDashboard());
};
