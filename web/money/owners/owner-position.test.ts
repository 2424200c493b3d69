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
  ['has his capital and his share of the open profit', 87, 50, 0, { balance: 137, isExplained: true }],
  ['owes what he took beyond both', 87, -90, 0, { balance: -3, allocated: 12, drawings: 25 }],
  ['has a part of the opening stock', 87, 0, 40, { balance: 127 }],
  ['may have a balance that his movements don’t explain', 87.01, 50, 0, { isExplained: false }],
])('an owner %s', (_, capitalBalance, openProfit, otherEquity, expected) => {
  expect(ownerPosition({ capitalBalance, openProfit, otherEquity }, moved)).toMatchObject(expected);
});
