import { expect, test } from 'vitest';
import { changesOf, toneOf, valueText } from './snapshot.ts';

test('tells what changed, and leaves out what stayed', () => {
  const snapshot = {
    before: { notes: null, total: 5, client: 1 },
    after: { notes: 'x', total: 5, date: 'today', client: 1 },
    changedItems: [
      { productName: 'Oil', quantityBefore: 2, quantityAfter: 3, priceBefore: 1, priceAfter: 1, note: null },
      { quantityBefore: 2, quantityAfter: 2 },
    ],
  };
  expect(changesOf(snapshot)).toEqual({
    fields: [
      { key: 'notes', before: null, after: 'x' },
      { key: 'date', before: undefined, after: 'today' },
    ],
    lists: [
      {
        key: 'changedItems',
        items: [{ title: 'Oil', fields: [{ key: 'quantity', before: 2, after: 3 }] }, { fields: [] }],
      },
    ],
  });
});

test.each([
  [
    { reason: null, items: [] },
    { fields: [{ key: 'reason', value: null }], lists: [{ key: 'items', items: [] }] },
  ],
  [
    { before: null, after: { a: 1 } },
    { fields: [{ key: 'a', before: undefined, after: 1 }], lists: [] },
  ],
  [{ after: { a: 1 } }, { fields: [], lists: [] }],
  [null, { fields: [], lists: [] }],
])('reads %j', (snapshot, changes) => expect(changesOf(snapshot)).toEqual(changes));

test('writes values and colours actions', () => {
  expect([null, 3, 1.23456, 0.00001, true, { a: 1 }].map(valueText)).toEqual([
    '—',
    '3',
    '1.2346',
    '0',
    'true',
    '{"a":1}',
  ]);
  expect(['cancel_edit', 'CREATE', 'Edit', 'RETURN', ''].map(toneOf)).toEqual([
    'danger',
    'success',
    'info',
    '',
    '',
  ]);
});
