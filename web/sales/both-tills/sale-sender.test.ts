import { firstValueFrom } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { type SaleRequest } from '../../../domain/records/sale.ts';
import { Attempt } from '../../core/http/attempt.ts';
import { createServices, fakeLocalStore } from '../../core/testing.ts';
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
