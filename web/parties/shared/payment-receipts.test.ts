import { expect, it } from 'vitest';
import { type Payment } from '../../../domain/records/payment.ts';
import { documentsPaid, groupPaymentsByReceipt, paymentGroupTrackKey } from './payment-receipts.ts';

const piece = (id: number, totalAmount: number, paymentGroupId: string | null) =>
  ({ id, totalAmount, paymentGroupId }) as Payment;

it('gathers the pieces of a receipt where its first one stands', () => {
  const groups = groupPaymentsByReceipt([
    piece(1, 10, 'g1'),
    piece(2, 5, ''),
    piece(3, 20, 'g1'),
    piece(4, 1, 'g2'),
    piece(5, 2, null),
  ]);
  expect(
    groups.map((group, index) => [paymentGroupTrackKey(index, group), group.lead.id, group.total]),
  ).toEqual([
    ['g1', 1, 30],
    ['p2', 2, 5],
    ['g2', 4, 1],
    ['p5', 5, 2],
  ]);
});

it('counts the documents that a receipt paid, not what stayed on account', () => {
  const pieces = [{ saleId: 1 }, { saleId: 2 }, {}] as Payment[];
  expect(documentsPaid({ pieces })).toBe(2);
});
