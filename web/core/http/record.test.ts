import { firstValueFrom } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createServices, fakeLocalStore, refuse } from '../testing.ts';
import { ApiService } from './api-service.ts';

const coffee = { amount: 5, expenseDate: '2026-01-05T10:00:00', shiftId: 1 };

let keys: (string | null)[];
let answers: unknown[];

/** Each is a page of its own, opened anew. */
const page = () =>
  createServices(({ headers }) => {
    keys.push(headers.get('Idempotency-Key'));
    return answers.shift();
  }).get(ApiService);
const record = (body: object) => firstValueFrom(page().record('/expenses', body));

beforeEach(() => {
  fakeLocalStore();
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('no connection')));
  keys = [];
});
afterEach(() => vi.useRealTimers());

it('what got no answer counts once when it is recorded again after leaving the page; the next one is another', async () => {
  answers = [refuse(0), { id: 1 }, { id: 2 }];
  await expect(record(coffee)).rejects.toMatchObject({
    status: 0,
    message: expect.stringContaining('مرة واحدة'),
  });
  await record({ ...coffee, expenseDate: '2026-01-05T10:07:00', shiftId: 2 });
  await record(coffee);
  expect([keys[1] === keys[0], keys[2] === keys[0]]).toEqual([true, false]);
});

it('is another one once something was cancelled', async () => {
  answers = [refuse(0), {}, { id: 2 }];
  await expect(record(coffee)).rejects.toThrow();
  await firstValueFrom(page().put('/expenses/1/cancel', {}));
  await record(coffee);
  expect(keys[2]).not.toBe(keys[0]);
});

it('a backend that hangs doesn’t hold the dialog for minutes', async () => {
  vi.useFakeTimers();
  answers = [new Promise(() => {})];
  const failure = expect(record(coffee)).rejects.toMatchObject({ status: 0 });
  await vi.advanceTimersByTimeAsync(10_000);
  await failure;
});

it('a change that got no answer is sent again as the same one, not as one that comes too late', async () => {
  answers = [refuse(0), [], []];
  const change = () => firstValueFrom(page().recordChange('/shareholders?known=1', [{ id: 1 }]));
  await expect(change()).rejects.toThrow();
  await change();
  await change();
  expect([keys[1] === keys[0], keys[2] === keys[0]]).toEqual([true, false]);
});
