import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { PAPERS } from '../../domain/papers.ts';
import { write } from '../core/http.ts';
import { amount, maybe, stored } from '../core/schema.ts';
import {
  cashBookSettings,
  kitchenSettings,
  quickSaleSettings,
  receiptSettings,
  roundingSettings,
} from './settings.service.ts';

const onOff = stored({ enabled: Type.Boolean() });
const hour = Type.Integer({ minimum: 0, maximum: 23 });
const cashBook = stored({
  businessDayStartHour: hour,
  openHour: Type.Union([hour, Type.Null()]),
});
const receipt = stored({
  widthMm: Type.Union(PAPERS.map(({ widthMm }) => Type.Literal(widthMm))),
  printWithoutPreview: Type.Optional(Type.Boolean()),
  logo: maybe(
    Type.String({
      pattern: '^(data:image/(png|jpeg|webp);base64,[A-Za-z0-9+/]+={0,2})?$',
      maxLength: 420_000,
    }),
  ),
});
const rounding = stored({
  capUsd: Type.Optional(amount),
  capSyp: Type.Optional(amount),
  caps: Type.Optional(
    Type.Record(Type.String({ pattern: '^[A-Z]{3}$' }), amount, { additionalProperties: false }),
  ),
});

/** Every till reads these; only administrators change them. */
export const settingsRoutes: FastifyPluginAsyncTypebox = async app => {
  const config = { rights: ['ADMIN'] } as const;

  app.get('/quick-sale-settings', async () => quickSaleSettings.read());
  app.put('/quick-sale-settings', { schema: { body: onOff }, config }, async request =>
    write(request, () => quickSaleSettings.change(request.body)),
  );

  app.get('/kitchen-settings', async () => kitchenSettings.read());
  app.put('/kitchen-settings', { schema: { body: onOff }, config }, async request =>
    write(request, () => kitchenSettings.change(request.body)),
  );

  app.get('/cash-book-settings', async () => cashBookSettings.read());
  app.put('/cash-book-settings', { schema: { body: cashBook }, config }, async request =>
    write(request, () => cashBookSettings.change(request.body)),
  );

  app.get('/receipt-settings', async () => receiptSettings.read());
  app.put('/receipt-settings', { schema: { body: receipt }, config }, async request =>
    write(request, () => receiptSettings.change(request.body)),
  );

  app.get('/rounding-settings', async () => roundingSettings.read());
  app.put('/rounding-settings', { schema: { body: rounding }, config }, async request =>
    write(request, () => roundingSettings.change(request.body)),
  );
};
