import { expect, test } from 'vitest';
import { mergeContactLines } from './contact-lines.ts';
import { type RatePromptInput, decideRatePrompt, isImplausibleRate } from './rate-prompt-rules.ts';

const known: RatePromptInput = {
  rateEverSet: true,
  serverSource: 'SETTING',
  serverRate: 13000,
  rateSetToday: false,
  snoozed: false,
};

test.each<[string, Partial<RatePromptInput>, string]>([
  ['no rate anywhere', { rateEverSet: false, serverSource: 'NONE', serverRate: null }, 'FIRST_TIME'],
  ['a rate on this device only', { serverSource: 'NONE', serverRate: null, snoozed: true }, 'SERVER_MISSING'],
  ['a rate of 1 on the backend', { serverRate: 1, rateSetToday: true }, 'SERVER_MISSING'],
  ['a new day', {}, 'DAILY'],
  ['a new day without an answer', { serverSource: null, serverRate: null }, 'DAILY'],
  ['a rate set today', { rateSetToday: true }, 'NONE'],
  ['a skipped reminder', { snoozed: true }, 'NONE'],
])('the rate is asked for with %s', (_what, change, expected) => {
  expect(decideRatePrompt({ ...known, ...change })).toBe(expected);
});

test('only a rate of more than three times or less than a third looks wrong', () => {
  const wrong = [300, 301, 34, 33, 0, null].filter(rate => isImplausibleRate(rate, 100));
  expect(wrong).toEqual([301, 33]);
  expect(isImplausibleRate(100, 300)).toBe(false);
  expect(isImplausibleRate(500, 0)).toBe(false);
});

test('contact lines that only this device knows are kept and reported', () => {
  const local = { phone1: '0912', phone2: '', address: 'Old street', taxNumber: '' };
  expect(mergeContactLines({ phone: '', address: 'Main street' }, local)).toEqual({
    lines: { phone1: '0912', phone2: '', address: 'Main street', taxNumber: '' },
    isNews: true,
  });
  expect(mergeContactLines({ phone: '0912', address: 'Main street' }, local).isNews).toBe(false);
});
