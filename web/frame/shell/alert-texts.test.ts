import { expect, test } from 'vitest';
import { fillText } from '../../../domain/fill-text.ts';
import { type Language, inLanguage } from '../../../domain/language.ts';
import { type NotificationAlert } from '../../../domain/records/notification.ts';
import { unitLabelFor } from '../../../domain/units.ts';
import { coreTexts } from '../../core/i18n/core-texts.ts';
import { frameTexts } from '../texts.ts';
import { alertSubtitle } from './alert-texts.ts';

const texts = { ...coreTexts, ...frameTexts };

const subtitleIn = (language: Language, alert: Partial<NotificationAlert>): string =>
  alertSubtitle(
    { type: 'CRITICAL', title: '', subtitle: '', color: 'red', ...alert },
    (key, values = {}) => fillText(inLanguage(texts[key], language), values, language),
    unit => unitLabelFor(unit, language),
  );

test.each<[Partial<NotificationAlert>, string]>([
  [
    { subtitle: '3 kg · expires tomorrow (25 Dec)', actionPayload: '{"expiryDate":"2026-12-25"}' },
    '3 كغ · تنتهي غداً (25/12/2026)',
  ],
  [
    { subtitle: '2.5 kg · expires today (25 Dec)', actionPayload: 'no JSON' },
    '2.5 كغ · تنتهي اليوم (25 Dec)',
  ],
  [{ type: 'OUT_OF_STOCK', subtitle: 'anything' }, 'المتوفر: 0'],
])('an alert reads in Arabic: %o', (alert, expected) => {
  expect(subtitleIn('ar', alert)).toBe(expected);
});

test.each([
  ['7 kg · expired 1 day ago (1)', '7 kg · expired 1 day ago (1)'],
  ['7 kg · expired 4 days ago (1)', '7 kg · expired 4 days ago (1)'],
  ['7 kg · 12 days left (1)', '7 kg · 12 days left (1)'],
  ['7 kg · expires some day (1)', '7 kg · expires some day (1)'],
  ['something else', 'something else'],
])('“%s” reads in English', (subtitle, expected) => {
  expect(subtitleIn('en', { subtitle })).toBe(expected);
});
