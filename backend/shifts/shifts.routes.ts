import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { actorOf, write } from '../core/http.ts';
import { amount, idParam, maybe, pageQuery, rateOf } from '../core/schema.ts';
import { closeShift, listShifts, openShift, openShiftOf, shiftDetail } from './shifts.service.ts';

const counted = {
  currencyMode: Type.String({ maxLength: 10 }),
  currencyRate: maybe(amount),
  rateOf,
  notes: maybe(Type.String({ maxLength: 500 })),
};
const openRequest = Type.Object({ startingCash: maybe(amount), ...counted });
const closeRequest = Type.Object({
  actualCash: maybe(amount),
  isProposed: Type.Optional(Type.Boolean()),
  ...counted,
});

export const shiftRoutes: FastifyPluginAsyncTypebox = async app => {
  const config = { rights: ['PAGE_SHIFTS'] } as const;

  app.get('/shifts/my/open', async request => openShiftOf(actorOf(request).id) ?? null);

  app.post('/shifts/open', { schema: { body: openRequest } }, async request =>
    write(request, actor => openShift(actor, request.body)),
  );

  app.post('/shifts/:id/close', { schema: { params: idParam, body: closeRequest } }, async request =>
    write(request, actor => closeShift(actor, request.params.id, request.body)),
  );

  app.get('/shifts', { schema: { querystring: Type.Object(pageQuery) }, config }, async request =>
    listShifts(request.query),
  );

  app.get('/shifts/:id/detail', { schema: { params: idParam }, config }, async request =>
    shiftDetail(request.params.id),
  );
};
