import { beforeAll, expect, it } from 'vitest';
import { audit } from '../core/audit.ts';
import { openTestShop } from '../testing.ts';

let shop: Awaited<ReturnType<typeof openTestShop>>;
beforeAll(async () => {
  shop = await openTestShop();
});

it('lists the tills that call, and keeps a name given in the settings', async () => {
  const call = (name: string, encoding?: string) =>
    shop.admin('GET', '/currencies', undefined, {
      'x-sarvo-device-id': 'till-1',
      'x-sarvo-terminal': name,
      'x-sarvo-terminal-kind': 'mobile',
      ...(encoding && { 'x-sarvo-terminal-encoding': encoding }),
    });
  const devices = async () => (await shop.admin('GET', '/terminal-devices')).body;

  await call('Front');
  await call(encodeURIComponent('الصندوق'), 'uri');
  expect(await devices()).toMatchObject({ devices: [{ name: 'الصندوق', kind: 'mobile' }], used: 1 });
  const [{ id }] = (await devices()).devices;

  await shop.admin('PUT', `/terminal-devices/${id}/name`, { name: 'Bar' });
  await call('100% Front', 'uri');
  expect((await devices()).devices[0].name).toBe('Bar');

  await shop.admin('DELETE', `/terminal-devices/${id}`);
  expect((await devices()).used).toBe(0);
  await call('100% Front');
  expect((await devices()).devices[0].name).toBe('100% Front');
});

it('answers the changes of one record, newest first', async () => {
  const actor = { id: 1, username: 'owner', role: 'ADMIN', rights: new Set<string>() };
  audit(actor, 'Sale', 7, 'CREATE', { itemCount: 2 });
  audit(actor, 'Sale', 8, 'CREATE', {});
  audit(actor, 'Sale', 7, 'CANCEL', { reason: 'x' });
  const { body } = await shop.admin('GET', '/audit-logs?entityType=Sale&entityId=7&size=1');
  expect(body).toEqual({
    content: [
      { action: 'CANCEL', username: 'owner', createdAt: expect.any(String), snapshot: { reason: 'x' } },
    ],
    totalElements: 2,
    totalPages: 2,
  });
});
