import { expect, it } from 'vitest';
import { type SubscriptionStatus } from '../../../domain/records/subscription.ts';
import { ageOn, nextStart, periodEnd } from '../../../domain/subscriptions.ts';
import { whatsAppLink } from '../shared/whatsapp.ts';
import { initials, nameHue } from './avatar.ts';
import { memberFromSearch } from './members/profile.ts';
import { fromTemplate, toPlan } from './plans/plan-draft.ts';
import { daysPercent, daysTone } from './standing.ts';

it.each([
  ['2026-01-31', 1, 'MONTH', '2026-03-02'],
  ['2028-01-31', 1, 'MONTH', '2028-03-01'],
  ['2026-12-25', 12, 'MONTH', '2027-12-24'],
  ['2026-03-28', 1, 'DAY', '2026-03-28'],
] as const)('a period from %s over %i %s ends on %s', (start, durationValue, durationUnit, end) => {
  expect(periodEnd(start, { durationValue, durationUnit })).toBe(end);
});

it('foretells when a renewal starts', () => {
  const after = (status: SubscriptionStatus, endDate: string) => nextStart({ status, endDate }, '2026-12-25');
  expect(after('ACTIVE', '2026-12-31')).toBe('2027-01-01');
  expect(after('GRACE', '2026-12-24')).toBe('2026-12-25');
  expect(nextStart(null, '2026-12-25')).toBe('2026-12-25');
});

it('warns in time', () => {
  const tones = (['ACTIVE', 'GRACE', 'FROZEN', 'EXPIRED'] as const).map(status =>
    [0, 7, 8].map(daysLeft => daysTone({ status, daysLeft })),
  );
  expect(tones).toEqual([
    ['danger', 'warning', 'success'],
    ['danger', 'warning', 'warning'],
    ['info', 'info', 'info'],
    ['danger', 'danger', 'danger'],
  ]);
  const left = [
    [1, 8],
    [40, 30],
    [-2, 30],
    [5, 0],
  ].map(([daysLeft, totalDays]) => daysPercent({ daysLeft: daysLeft!, totalDays: totalDays! }));
  expect(left).toEqual([13, 100, 0, 0]);
});

it('knows members by their initials, colour and age', () => {
  expect(['Ali', 'Ali Hasan Omar', '  ali  hasan ', 'A', ' ', null].map(initials)).toEqual([
    'Al',
    'AH',
    'ah',
    'A',
    '?',
    '?',
  ]);
  expect([nameHue('Ali'), nameHue('')]).toEqual([38, 0]);
  const ages = ['2026-12-25', '2000-12-26', '2000-12-25', '2027-01-01', ''].map(day =>
    ageOn('2026-12-25', day),
  );
  expect(ages).toEqual([0, 25, 26, null, null]);
});

it.each([
  ['+963 944 123 456', '963944123456'],
  ['00963944123456', '963944123456'],
  ['0944123456', '963944123456'],
  ['٠٩٤٤ ١٢٣ ٤٥٦', '963944123456'],
  ['944 123 456', '963944123456'],
  ['+963 (0)944 123456', '963944123456'],
  ['094412345', '094412345'],
  ['none', null],
])('writes to %s at %s', (phone, number) => {
  expect(whatsAppLink(phone, 'a & b')).toBe(number && `https://wa.me/${number}?text=a%20%26%20b`);
});

it('adds whom somebody was looking for', () => {
  expect(memberFromSearch(' 0944 123 ')).toMatchObject({ name: '', phone: '0944 123' });
  expect(memberFromSearch('Ali 2')).toMatchObject({ name: 'Ali 2', phone: null });
});

it('drops what a plan was switched off for', () => {
  const draft = { ...fromTemplate('gymTplVisits12', ' Visits ', 5), hasVisitLimit: false, allowFreeze: true };
  expect(toPlan(draft)).toMatchObject({ name: 'Visits', price: 5, visitLimit: null, maxFreezes: 1 });
  expect(toPlan({ ...fromTemplate('gymTplYearly', 'Y'), allowFreeze: false })).toMatchObject({
    freezeDaysAllowed: 0,
    maxFreezes: 0,
    graceDays: 7,
  });
});
