import { expect, it } from 'vitest';
import { fakeLocalStore } from '../testing.ts';
import { forgetFormerShop } from './former-shop.ts';

it('gives up what was begun before the shop’s data were deleted, and nothing else', () => {
  const at = (day: number) => ({ savedAt: new Date(2026, 4, day).toISOString() });
  const store = fakeLocalStore({
    sarvo_parked_carts_v1: JSON.stringify([at(1), at(3)]),
    sarvo_purchase_draft_v1: JSON.stringify(at(1)),
    sarvo_pending_sales: '[{}]',
  });
  forgetFormerShop('2026-05-02T10:00:00');
  expect(Object.fromEntries(store)).toEqual({
    sarvo_parked_carts_v1: JSON.stringify([at(3)]),
    sarvo_pending_sales: '[{}]',
  });
  forgetFormerShop('2026-05-02T10:00:00');
  expect(store.size).toBe(2);
});
