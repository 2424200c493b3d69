import { expect, it } from 'vitest';
import { createServices, fakeLocalStore } from '../../core/testing.ts';
import { PurchaseDraftService } from '../shared/purchase-draft-service.ts';
import { type NewDraft, isStaleDraft, readDraft } from './purchase-draft.ts';

const draft: NewDraft = {
  supplierId: null,
  supplierName: null,
  purchaseDate: null,
  paidAmountInput: null,
  discountType: 'NONE',
  discountValue: null,
  extraCosts: [],
  currencyMode: 'SYP',
  currencyRate: 1,
  roundedFrom: null,
  notes: '',
  items: [],
};
const product = { productId: 7, isFree: false, customName: '', quantity: 1, costPerItem: 3 };
const line = { ...product, packagingId: null, sellingPriceOverride: null, expiryDate: '' };

it('keeps an unfinished purchase while others are begun and recorded', () => {
  fakeLocalStore();
  const drafts = createServices().get(PurchaseDraftService);
  drafts.save({ ...draft, items: [line] }, 'first');
  drafts.save({ ...draft, supplierId: 3 }, 'second');
  drafts.save({ ...draft, supplierId: 4 }, 'second');
  expect(drafts.load()).toMatchObject({ id: 'second', supplierId: 4 });
  drafts.clear('second');
  expect(drafts.load()).toMatchObject({ id: 'first', items: [line] });
  drafts.clear('first');
  expect(drafts.has()).toBe(false);
});

it('keeps no draft without content', () => {
  fakeLocalStore();
  const drafts = createServices().get(PurchaseDraftService);
  const told: boolean[] = [];
  drafts.hasDraft$.subscribe(has => told.push(has));
  drafts.save({ ...draft, items: [line] }, 'a');
  drafts.save({ ...draft, supplierId: 3, supplierName: ' ' }, 'a');
  expect(drafts.summarise(drafts.load()!)).toMatchObject({ supplierName: null, lineCount: 0 });
  drafts.save({ ...draft, items: [{ ...line, isFree: true, productId: null }] }, 'a');
  expect([drafts.load(), told]).toEqual([null, [false, true, false]]);
});

it.each([[[]], [null], [{}], [{ version: 2, savedAt: 'x' }], [{ version: 1, savedAt: ' ' }], ['text']])(
  'takes %j for no draft',
  stored => expect(readDraft(stored)).toBeNull(),
);

it('goes on with the key under which an earlier version may have sent it', () => {
  expect(readDraft({ version: 1, savedAt: 'x', requestKey: 'sent' })?.id).toBe('sent');
});

it('leaves out what is wrong in a draft', () => {
  const damaged = {
    version: 1,
    savedAt: 'x',
    items: {},
    discountType: 'HALF',
    extraCosts: [{ amount: '5' }],
  };
  expect(readDraft(damaged)).toMatchObject({
    items: [],
    discountType: 'NONE',
    supplierId: null,
    extraCosts: [{ label: '', amount: null }],
  });
});

it.each([
  ['2026-05-03T23:50', '2026-05-04T00:05', true],
  ['2026-05-03T00:05', '2026-05-03T23:50', false],
  ['never', '2026-05-03T23:50', true],
])('from %s is old at %s: %s', (savedAt, now, isStale) => {
  expect(isStaleDraft({ ...draft, id: 'a', version: 1, savedAt }, new Date(now))).toBe(isStale);
});
