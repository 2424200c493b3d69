import { EnvironmentInjector, type Injector, createEnvironmentInjector } from '@angular/core';
import { expect, it, vi } from 'vitest';
import { createServices, fakeLocalStore, refuse } from '../../core/testing.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { AuthService } from '../../core/session/auth-service.ts';
import { emptyCart } from '../cart/cart.ts';
import { cataloguePrice } from '../cart/prices.ts';
import { LiveShelves } from './live-shelves.ts';

function open(services: Injector) {
  const injector = createEnvironmentInjector([LiveShelves], services.get(EnvironmentInjector));
  return { injector, shelves: injector.get(LiveShelves) };
}

it('knows what a currency is worth before it shows products in it', async () => {
  const user = { id: 1, username: 'Samer', role: 'ADMIN', permissions: [] };
  fakeLocalStore({ auth_token: 'token', current_user: JSON.stringify(user) });
  const currencies = { baseCurrency: 'SYP', secondCurrency: 'USD', rateUnit: 'USD', decimals: {} };
  let extra: object[] = [];
  const packagings = [{ id: 1, conversionFactor: 1, retailPrice: 2, priceCurrency: 'EUR' }];
  const services = createServices(
    ({ path }) =>
      ({
        '/currencies': { ...currencies, extra },
        '/exchange-rate-settings': { rate: 10_000, source: 'SETTING' },
        '/products/lookup': [{ id: 1, pricingCurrency: 'EUR', packagings, recipeIngredients: [] }],
        '/products/stock-changes': { serverTime: 1, changes: [] },
      })[path] ?? null,
    [LiveShelves],
  );
  const currency = services.get(CurrencyService);
  await vi.waitFor(() => expect(currency.isMultiCurrencyEnabled()).toBe(true));
  extra = [{ code: 'EUR', rate: 12_000, rateUnit: 'EUR' }];

  const shelves = services.get(LiveShelves);
  await vi.waitFor(() => expect(shelves.isLoaded()).toBe(true));
  const cart = emptyCart({ id: '', slot: 1, money: { code: 'SYP', shop: currency.shop() } });
  expect(cataloguePrice(cart, shelves.shelves().catalogue.get(1)!.packagings[0])).toBe(24_000);
  services.destroy();
});

it('forgets what a restored shop doesn’t know, also for the next screen', async () => {
  const user = { id: 1, username: 'Samer', role: 'ADMIN', permissions: [] };
  fakeLocalStore({ auth_token: 'token', current_user: JSON.stringify(user) });
  let products = [{ id: 1, packagings: [], recipeIngredients: [] }];
  const services = createServices(
    ({ path }) =>
      ({
        '/auth/refresh': { token: 'token', user: { ...user } },
        '/products/lookup': products,
        '/products/stock-changes': { serverTime: 1, changes: [] },
      })[path] ?? null,
  );
  const { injector, shelves } = open(services);
  const knows = (each: LiveShelves) => !!each.shelves().catalogue.get(1);
  await vi.waitFor(() => expect(knows(shelves)).toBe(true));
  products = [];
  await services.get(AuthService).refresh();
  await vi.waitFor(() => expect(knows(shelves)).toBe(false));
  injector.destroy();
  expect(knows(open(services).shelves)).toBe(false);
  services.destroy();
});

it('goes on with what the last screen knew while the shop’s computer doesn’t answer', async () => {
  const products = [{ id: 1, packagings: [], recipeIngredients: [] }];
  let isReachable = true;
  const services = createServices(({ path }) => {
    if (!isReachable) return refuse(0);
    return { '/products/lookup': products, '/products/stock-changes': { serverTime: 1, changes: [] } }[path];
  });
  const { injector, shelves } = open(services);
  await vi.waitFor(() => expect(shelves.isLoaded()).toBe(true));
  injector.destroy();
  isReachable = false;
  const next = open(services).shelves;
  await vi.waitFor(() => expect(next.isLoaded()).toBe(true));
  expect(next.shelves().catalogue.get(1)).toBeTruthy();
  expect(next.hasFailed()).toBe(false);
  services.destroy();
});

it('sells at a price that another computer has set', async () => {
  const product = (retailPrice: number) => ({
    id: 1,
    packagings: [{ id: 1, retailPrice }],
    recipeIngredients: [],
  });
  const change = { id: 1, quantityInStock: 5, trackStock: true, deleted: false, created: false };
  const services = createServices(
    ({ path }) =>
      ({
        '/products/lookup': [product(365)],
        '/products/stock-changes': { serverTime: 1, changes: [] },
        '/products/stock-changes?since=1': { serverTime: 2, changes: [change] },
        '/products/lookup?since=1': [product(400)],
      })[path],
  );
  const { shelves } = open(services);
  const price = () => shelves.shelves().catalogue.get(1)?.packagings[0]?.retailPrice;
  await vi.waitFor(() => expect(price()).toBe(365));
  await shelves.poll();
  await vi.waitFor(() => expect(price()).toBe(400));
  services.destroy();
});
