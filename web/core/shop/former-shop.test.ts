import { expect, it } from 'vitest';
import { fakeLocalStore } from '../testing.ts';
import { forgetFormerShop } from './former-shop.ts';

it('gives up what was begun before the shop’s data were deleted, and nothing else', () => {
  const store = fakeLocalStore({ sarvo_stocktake_counts: '{}', sarvo_pending_sales: '[{}]', language: 'en' });
  const names = () => [...store.keys()].filter(name => name !== 'sarvo_shop');
  forgetFormerShop();
  forgetFormerShop();
  expect(names()).toEqual(['sarvo_stocktake_counts', 'sarvo_pending_sales', 'language']);
  forgetFormerShop('2026-05-02T10:00:00');
  expect(names()).toEqual(['sarvo_pending_sales', 'language']);
  store.set('sarvo_parked_carts_v1', '[]');
  forgetFormerShop('2026-05-02T10:00:00');
  expect(names()).toContain('sarvo_parked_carts_v1');
});

it('keeps the work of a shop that goes back to a backup from before its data were deleted', () => {
  const store = fakeLocalStore({ sarvo_shop: '2026-05-02T10:00:00' });
  store.set('sarvo_parked_carts_v1', '[]').set('sarvo_stocktake_counts', '{}');
  forgetFormerShop();
  expect([...store.keys()]).toEqual(['sarvo_shop', 'sarvo_parked_carts_v1']);
  forgetFormerShop('2026-05-03T10:00:00');
  expect([...store.keys()]).toEqual(['sarvo_shop']);
});
