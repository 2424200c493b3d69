import '@angular/compiler';
import { firstValueFrom } from 'rxjs';
import { expect, it } from 'vitest';
import { createServices, refuse } from '../core/testing.ts';
import { ClientService } from './client-service.ts';

it('finds each of many clients, so that they can buy on credit while the server is away', async () => {
  const all = Array.from({ length: 501 }, (_, n) => ({ id: n + 1, name: `Neighbour ${n + 1}` }));
  let isAway = false;
  const clients = createServices(({ path }) => {
    if (isAway) return refuse(0);
    return path === '/clients' ? all : all.slice(0, 500);
  }).get(ClientService);
  clients.getToKnow();
  await new Promise(done => setTimeout(done));
  isAway = true;
  expect(await firstValueFrom(clients.searchClients('neighbour 501'))).toEqual([all[500]]);
});
