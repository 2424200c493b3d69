import { describe, expect, it } from 'vitest';
import { type RepairTicket } from '../../../domain/records/repair-ticket.ts';
import { stationery } from './fixtures.ts';
import { repairPage, repairRoll } from './repair-receipt.ts';

const ticket: RepairTicket = {
  id: 7,
  ticketNumber: 7,
  status: 'DELIVERED',
  receivedAt: '2026-03-10T10:00:00',
  overdue: false,
  customerName: 'Lina & <Co>',
  accessories: 'case, charger,lamp',
  currencyMode: 'USD',
};
const textOf = (markup: string) =>
  markup
    .replace(/.*<body[^>]*>/s, '')
    .replace(/<[^>]+>/g, ' ')
    .replace(/\s+/g, ' ');

describe.each([
  ['a roll', (more: object) => repairRoll({ ...ticket, ...more }, stationery('en'), 58)],
  ['a page', (more: object) => repairPage({ ...ticket, ...more }, stationery('en'), 'A5')],
])('a repair receipt on %s', (_paper, print) => {
  it('names what was handed in, whatever stands in its texts', () => {
    const text = textOf(print({}));
    expect(text).toContain('#0007');
    expect(text).toContain('Lina &amp; &lt;Co&gt;');
    expect(text).toContain('Charger, Case');
    expect(text).not.toMatch(/Estimated cost|Balance due|Promised/);
  });

  it.each([
    [{ estimatedCost: 50, depositAmount: 0 }, ['Estimated cost', 'Deposit', 'Balance due']],
    [{ estimatedCost: 50, depositAmount: 80 }, ['Balance due', '-']],
    [{ depositAmount: 5 }, ['Deposit']],
  ])('with %o says %s', (money, words) => {
    const text = textOf(print(money));
    for (const word of words) expect(text).toContain(word);
    expect(text.includes('Balance due')).toBe('estimatedCost' in money);
  });
});
