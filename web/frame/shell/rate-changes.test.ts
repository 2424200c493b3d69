import { expect, test } from 'vitest';
import { rateChanges } from './rate-changes.ts';

const draft = (code: string, typed: number | null, current: number, text = typed?.toString() ?? '') => ({
  code,
  text,
  typed,
  current,
});

test.each([
  ['nothing when nothing changed', [draft('USD', 13000, 13000), draft('EUR', null, 0)], []],
  [
    'an extra rate alone',
    [draft('USD', 13000, 13000), draft('EUR', 14500, 14000)],
    [{ code: 'EUR', rate: 14500 }],
  ],
  ['nothing with an empty main rate', [draft('USD', null, 13000)], null],
  ['nothing with an extra rate of zero', [draft('USD', 13100, 13000), draft('EUR', 0, 14000)], null],
  ['nothing with an unreadable extra rate', [draft('USD', 13100, 13000), draft('EUR', null, 0, 'x')], null],
])('saves %s', (_what, drafts, expected) => {
  expect(rateChanges(drafts)).toEqual(expected);
});
