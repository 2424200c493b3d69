import { describe, expect, it } from 'vitest';
import { type Purchase, type PurchaseLine } from '../../../domain/records/purchase.ts';
import { draftAge } from './draft-age.ts';
import { actionsFor, labelsOf, paymentState } from './purchase-rules.ts';

const line = (productId: number | null, quantity: number, barcode?: string): PurchaseLine => ({
  id: 1,
  productId,
  productName: 'Rice',
  quantity,
  costPerItem: 1,
  totalCost: quantity,
  packaging: { id: 1, name: 'box', barcode, conversionFactor: 1 },
});

const purchase = (more: Partial<Purchase> = {}): Purchase => ({
  id: 1,
  type: 'PURCHASE',
  status: 'RECEIVED',
  purchaseDate: '2026-01-01T10:00:00',
  supplierId: 7,
  baseAmount: 100,
  paidAmount: 40,
  paymentStatus: 'PARTIAL',
  editable: true,
  items: [line(1, 2, 'A')],
  ...more,
});

const codes = new Map([[1, 'own']]);

describe('a purchase of the list', () => {
  it.each<[string, Partial<Purchase>, string | null, string]>([
    ['owed in part', {}, 'PARTIAL', 'saveAsPdf paySupplier printBarcodes editPurchase returnItems cancel'],
    ['paid', { paymentStatus: 'PAID' }, 'PAID', 'saveAsPdf printBarcodes editPurchase returnItems cancel'],
    ['a return', { type: 'RETURN', editable: false }, 'PARTIAL', 'saveAsPdf printBarcodes'],
    ['cancelled', { status: 'CANCELLED', editable: false }, null, ''],
  ])('%s', (_, more, state, actions) => {
    expect(paymentState(purchase(more))).toBe(state);
    expect(actionsFor(purchase(more), { hasLedger: true, codes }).join(' ')).toBe(actions);
  });

  it('gives a label per piece of what has a code', () => {
    const items = [line(1, 2.5, 'box'), line(1, 0.3), line(2, 4), line(null, 1, 'free')];
    expect(labelsOf(purchase({ items }), codes).map(({ barcode, quantity }) => [barcode, quantity])).toEqual([
      ['box', 3],
      ['own', 1],
    ]);
  });
});

it.each([
  ['2026-01-02T11:59:30Z', 'draftAgeJustNow', null],
  ['2026-01-02T11:01:00Z', 'draftAgeMinutes', 59],
  ['2026-01-02T11:00:00Z', 'draftAgeHours', 1],
  ['2026-01-01T12:00:00Z', 'draftAgeDays', 1],
  ['2026-01-03T12:00:00Z', undefined, undefined],
])('a draft of %s is %s old', (savedAt, text, count) => {
  const age = draftAge(savedAt, new Date('2026-01-02T12:00:00Z'));
  expect([age?.text, age?.count]).toEqual([text, count]);
});
