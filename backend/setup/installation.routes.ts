import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { write } from '../core/http.ts';
import { maybe } from '../core/schema.ts';
import {
  changeStoreInfo,
  completeSetup,
  installationSetup,
  setOnboardingStep,
} from './installation.service.ts';

const appName = Type.String({ maxLength: 100 });
const phone = Type.String({ maxLength: 40 });
const address = Type.String({ maxLength: 300 });

const setupRequest = Type.Object({
  baseCurrency: Type.String({ maxLength: 10 }),
  appName,
  phone: maybe(phone),
  address: maybe(address),
  secondCurrency: maybe(Type.String({ maxLength: 10 })),
});
const storeInfo = Type.Object({
  appName,
  phone,
  address,
  phone2: phone,
  taxNumber: Type.String({ maxLength: 60 }),
});
const onboarding = Type.Object({
  step: Type.Union([
    Type.Literal('categories'),
    Type.Literal('products'),
    Type.Literal('services'),
    Type.Literal('workers'),
    Type.Literal('done'),
  ]),
});

export const installationRoutes: FastifyPluginAsyncTypebox = async app => {
  const config = { rights: ['ADMIN'] } as const;

  app.get('/installation-setup', { config: { open: true } }, async request =>
    installationSetup(request.actor !== null),
  );

  app.post('/installation-setup/complete', { schema: { body: setupRequest }, config }, async request =>
    write(request, () => completeSetup(request.body)),
  );

  app.put('/installation-setup/onboarding', { schema: { body: onboarding }, config }, async request =>
    write(request, () => setOnboardingStep(request.body.step)),
  );

  app.put('/installation-setup/store-info', { schema: { body: storeInfo }, config }, async request =>
    write(request, () => changeStoreInfo(request.body)),
  );
};
