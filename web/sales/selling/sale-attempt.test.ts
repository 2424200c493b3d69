import { type Observable, of, throwError } from 'rxjs';
import { expect, it } from 'vitest';
import { type Sale } from '../../../domain/records/sale.ts';
import { ApiError } from '../../core/http/api-error.ts';
import { fakeLocalStore } from '../../core/testing.ts';
import { SaleAttempts } from './sale-attempt.ts';

const lost = new ApiError(0, null);
const refused = new ApiError(409, { code: 'CONFLICT' });
const signedOut = new ApiError(401, null);
const cart = { shiftId: 1, saleDate: '2026-05-07T14:05:09', paidAmount: 5 };

it.each([
  ['after a lost answer', [lost], cart, true],
  [
    'a minute later, on the next shift',
    [lost],
    { ...cart, shiftId: 2, saleDate: '2026-05-07T14:06:00' },
    true,
  ],
  ['after signing in again', [lost, signedOut], cart, true],
  ['with other contents', [lost], { ...cart, paidAmount: 6 }, false],
  ['after a refusal', [lost, refused], { ...cart, shiftId: 2 }, false],
])('sends the same sale %s: %s', async (_when, failures, again, isSame) => {
  fakeLocalStore();
  let attempts = new SaleAttempts();
  const sent: { id: string; request: object }[] = [];
  const send = (request: typeof cart, error?: ApiError) =>
    attempts.send('cart', request, (body, id) => {
      sent.push({ id, request: body });
      return error ? throwError(() => error) : of({} as Sale);
    });
  for (const error of failures) await expect(send(cart, error)).rejects.toBe(error);
  expect(attempts.mayBeRecorded('cart')).toBe(failures.at(-1) !== refused);
  // The page was loaded anew.
  attempts = new SaleAttempts();
  await send(again);
  expect(sent.at(-1)!.id === sent[0]!.id).toBe(isSame);
  expect(sent.at(-1)!.request).toEqual(isSame ? cart : again);
  expect(attempts.mayBeRecorded('cart')).toBe(false);
});

it('knows a sale paid in full again whose client’s credit it has used itself', async () => {
  fakeLocalStore();
  const attempts = new SaleAttempts();
  const ids: string[] = [];
  const send = (paidAmount: number, answer: Observable<Sale>) => {
    const post = (_request: object, id: string) => (ids.push(id), answer);
    return attempts.send('cart', { ...cart, paidAmount }, post, { isPaidInFull: true });
  };
  await expect(
    send(
      5,
      throwError(() => lost),
    ),
  ).rejects.toBe(lost);
  await send(22, of({} as Sale));
  await send(22, of({} as Sale));
  expect(ids[1]).toBe(ids[0]);
  expect(ids[2]).not.toBe(ids[0]);
});
