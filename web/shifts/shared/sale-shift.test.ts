import { firstValueFrom } from 'rxjs';
import { expect, it } from 'vitest';
import { createServices, fakeLocalStore } from '../../core/testing.ts';
import { type Shift } from '../../../domain/records/shift.ts';
import { ShiftService } from '../../api/shift-service.ts';
import { ApiError } from '../../core/http/api-error.ts';
import { SaleShift } from './sale-shift.ts';

const closed = new ApiError(409, { code: 'CONFLICT' });

it.each([
  ['opened anew elsewhere: the sale goes to the new one', { id: 2 }, 'sold on 2'],
  ['only closed: the refusal stands, and the till knows', null, closed],
])('a shift was %s', async (_what, next, outcome) => {
  fakeLocalStore();
  let open: Partial<Shift> | null = { id: 1 };
  const services = createServices(({ path }) => (path === '/shifts/my/open' ? open : null));
  const shifts = services.get(ShiftService);
  await firstValueFrom(shifts.loadMyOpenShift());
  open = next;
  const sold = services
    .get(SaleShift)
    .sell(async id => (id === 1 ? Promise.reject(closed) : `sold on ${id}`))
    .catch((error: unknown) => error);
  expect(await sold).toBe(outcome);
  expect(shifts.activeShift).toEqual(next);
});
