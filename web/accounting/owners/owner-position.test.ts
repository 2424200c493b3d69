import { expect, it } from 'vitest';
import type { ShareholderStatementKind } from '../../../domain/records/shareholders.ts';
import { ownerPosition } from './owner-position.ts';

const row = (kind: string, credit: number) => ({
  type: `SHAREHOLDER_${kind}` as ShareholderStatementKind,
  credit: Math.max(credit, 0),
  debit: Math.max(-credit, 0),
});
const moved = [
  row('CONTRIBUTION', 100),
  row('WITHDRAWAL', -30),
  row('WITHDRAWAL', 5),
  row('PROFIT_SHARE', 20),
  row('LOSS_SHARE', -8),
];

it.each([
  ['a sole owner has his capital and all profit so far', 87, 50, { balance: 125, isExplained: true }],
  ['who took more than that owes the rest', 87, -90, { balance: -15, isExplained: true }],
  ['a partner has what is booked', 87, null, { balance: 87, allocated: 12, drawings: 25 }],
  [
    'what the movements don’t explain stays as it is stored',
    87.01,
    50,
    { balance: 87.01, isExplained: false },
  ],
])('%s', (_, stored, profit, expected) => {
  expect(ownerPosition(stored, moved, profit)).toMatchObject(expected);
});
