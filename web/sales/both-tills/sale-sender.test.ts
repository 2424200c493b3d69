import { firstValueFrom } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { type SaleRequest } from '../../../domain/records/sale.ts';
import { Attempt } from '../../core/http/attempt.ts';
import { createServices, fakeLocalStore, refuse } from '../../core/testing.ts';
import { readPendingSales } from '../offline/pending-sales.ts';
import { attemptOf } from './live-cart.ts';
import { SaleSender, isQueued } from './sale-sender.ts';

const request = { items: [{ productId: 1, quantity: 2, unitPrice: 5 }] } as SaleRequest;

afterEach(() => vi.useRealTimers());

it('doesn’t wait for a backend that hangs: the sale fails, and is queued under the same id when sent again', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('no connection')));
  const store = fakeLocalStore();
  const keys: (string | null)[] = [];
  const sales = createServices(({ headers }) => {
    keys.push(headers.get('Idempotency-Key'));
    return new Promise(() => {});
  }).get(SaleSender);

  const attempt = new Attempt('sale', { newKey: () => 'sale_7_x' });
  const failure = expect(firstValueFrom(sales.send(request, attempt))).rejects.toMatchObject({
    status: 0,
  });
  await vi.advanceTimersByTimeAsync(3000);
  await failure;
  const sale = await firstValueFrom(sales.send(request, attempt));
  expect([sale.totalAmount, isQueued(sale)]).toEqual([10, true]);
  expect(keys).toEqual(['sale_7_x']);
  expect(store.get('sarvo_pending_sales')).toContain('sale_7_x');
});

it.each([
  ['a visit counts once', { appointmentId: 4 }, { appointmentId: 4 }, true],
  ['so it does without its barber', { appointmentId: 4, workerId: 2 }, { appointmentId: 4 }, true],
  ['the next customer’s is another', {}, {}, false],
])(
  'a sale without an answer, made again from a new cart and offline: %s',
  async (_what, first, again, isSame) => {
    vi.stubGlobal('fetch', () => Promise.reject(new TypeError('no connection')));
    fakeLocalStore();
    const keys: (string | null)[] = [];
    const sales = createServices(({ headers }) => {
      keys.push(headers.get('Idempotency-Key'));
      return refuse(0);
    }).get(SaleSender);
    const sell = (cart: string, more: object) =>
      firstValueFrom(sales.send({ ...request, ...more }, attemptOf(cart, { isLasting: false })));
    await expect(sell('quick_1', first)).rejects.toMatchObject({ status: 0 });
    expect(isQueued(await sell('quick_2', again))).toBe(true);
    expect(readPendingSales().map(({ id }) => id === keys[0])).toEqual([isSame]);
  },
);
