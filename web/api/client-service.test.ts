import '@angular/compiler';
import { firstValueFrom } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { Attempt } from '../core/http/attempt.ts';
import { createServices, refuse } from '../core/testing.ts';
import { ClientService } from './client-service.ts';

it('finds each of many clients, so that they can buy on credit while the server is away', async () => {
  const all = Array.from({ length: 501 }, (_, n) => ({ id: n + 1, name: `Neighbour ${n + 1}` }));
  let isAway = false;
  let isSilent = false;
  const clients = createServices(({ path, method }) => {
    if (isSilent) return new Promise(() => {});
    if (isAway) return refuse(0);
    if (method === 'POST') return { id: 502, name: 'Newcomer' };
    return path === '/clients' ? all : all.slice(0, path.endsWith('=neighbour') ? 500 : 1);
  }).get(ClientService);
  await firstValueFrom(clients.searchClients('neighbour 1'));
  clients.getToKnow();
  await firstValueFrom(clients.createClient({ name: 'Newcomer' }, new Attempt('client')));
  await new Promise(done => setTimeout(done));
  // The server finds only the first 500 at once.
  expect(await firstValueFrom(clients.searchClients('neighbour'))).toEqual(all);
  isAway = true;
  expect(await firstValueFrom(clients.searchClients('neighbour 501'))).toEqual([all[500]]);
  expect(await firstValueFrom(clients.searchClients('newcomer'))).toHaveLength(1);

  vi.useFakeTimers();
  isSilent = true;
  const found = firstValueFrom(clients.searchClients('neighbour 501'));
  await vi.advanceTimersByTimeAsync(5000);
  expect(await found).toEqual([all[500]]);

  // Enter doesn't take somebody with a similar name: another till may have added the one who was typed.
  const meant = async (text: string) => {
    const found = firstValueFrom(clients.findClients(text));
    await vi.advanceTimersByTimeAsync(5000);
    return (await found).meant?.id;
  };
  expect(await meant('neighbour 50')).toBe(50);
  expect(await meant('neighbour 5')).toBe(5);
  expect(await meant('eighbour 50')).toBeUndefined();
  vi.useRealTimers();
});
