import { expect, it } from 'vitest';
import { type ChartAccount, type JournalEntry } from '../../domain/records/accounting.ts';
import { chartGroups } from './chart-tree.ts';
import { buildJournalBlocks } from './journal-blocks.ts';

it('folds neighbouring entries of one receipt, unless only some were reversed', () => {
  const entry = (id: number, paymentGroupId?: string, status: JournalEntry['status'] = 'POSTED') => ({
    id,
    paymentGroupId,
    status,
    entryDate: '2026-01-01',
    referenceType: 'PAYMENT_IN',
    lines: [
      { accountCode: '1100', accountNameEn: '', accountNameAr: '', debitAmount: id, creditAmount: 0 },
      { accountCode: '1200', accountNameEn: '', accountNameAr: '', debitAmount: 0, creditAmount: id },
    ],
  });
  const blocks = buildJournalBlocks([
    entry(9, 'a'),
    entry(8, 'a'),
    entry(7, 'a', 'REVERSED'),
    entry(6),
    entry(5),
    entry(4, 'a'),
  ]);
  expect(blocks.map(({ entries }) => entries.map(({ id }) => id))).toEqual([[9, 8], [7], [6], [5], [4]]);
  expect(blocks[0]).toMatchObject({ totalDebit: 17, totalCredit: 17, rows: { length: 4 } });
});

it('nests accounts within their group, and hides what is collapsed', () => {
  const account = (code: string, type: ChartAccount['type'], parentCode: string | null = null) =>
    ({ code, type, parentCode }) as ChartAccount;
  const accounts = [
    account('1290', 'ASSET', '1200'),
    account('1200', 'ASSET'),
    account('3150', 'EQUITY', '1200'),
    account('3150-1', 'EQUITY', '3150'),
    account('4150', 'CONTRA_REVENUE', '4100'),
    account('4100', 'REVENUE', '4100'),
  ];
  const shown = chartGroups(accounts, new Set(['3150'])).map(({ rows }) =>
    rows.map(row => [row.account.code, row.depth]),
  );
  expect(shown).toEqual([
    [
      ['1200', 0],
      ['1290', 1],
    ],
    [['3150', 0]],
    [
      ['4100', 0],
      ['4150', 1],
    ],
  ]);
});
