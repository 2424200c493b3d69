import { firstValueFrom } from 'rxjs';
import { expect, it } from 'vitest';
import { createServices, fakeLocalStore } from '../../core/testing.ts';
import { AuthService } from '../../core/session/auth-service.ts';
import { KnownProducts } from './known-products.ts';

it('reads the whole catalogue once, and again only for another session', async () => {
  const user = { id: 1, username: 'Samer', role: 'ADMIN', permissions: [] };
  fakeLocalStore({ auth_token: 'token', current_user: JSON.stringify(user) });
  const product = (id: number, name: string, quantityInStock: number) => ({
    id,
    name,
    quantityInStock,
    packagings: [],
  });
  const lookups: string[] = [];
  const services = createServices(({ path }) => {
    if (path.startsWith('/products/lookup')) lookups.push(path);
    const change = { quantityInStock: 0, trackStock: true, created: false };
    return {
      '/auth/refresh': { token: 'token', user: { ...user } },
      '/products/stock-changes': { serverTime: 4, changes: [] },
      '/products/lookup': [product(1, 'Rice', 5), product(2, 'Oil', 3), product(3, 'Tea', 1)],
      '/products/stock-changes?since=4': {
        serverTime: 7,
        changes: [
          { ...change, id: 1, deleted: false },
          { ...change, id: 3, deleted: true },
        ],
      },
      '/products/lookup?since=4': [product(1, 'Rice', 2)],
      '/products/stock-changes?since=7': { serverTime: 7, changes: [] },
    }[path];
  });
  const known = services.get(KnownProducts);
  const stock = async () =>
    (await firstValueFrom(known.getAll())).map(({ name, quantityInStock }) => `${name} ${quantityInStock}`);

  expect(await Promise.all([stock(), stock()])).toEqual([
    ['Rice 5', 'Oil 3', 'Tea 1'],
    ['Rice 2', 'Oil 3'],
  ]);
  expect(await stock()).toEqual(['Rice 2', 'Oil 3']);
  expect(lookups).toEqual(['/products/lookup', '/products/lookup?since=4']);
  await services.get(AuthService).refresh();
  expect(await stock()).toEqual(['Rice 5', 'Oil 3', 'Tea 1']);
  services.destroy();
});
