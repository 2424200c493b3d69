import { runInInjectionContext } from '@angular/core';
import { globSync } from 'node:fs';
import { expect, test } from 'vitest';
import { fillText } from '../../../domain/fill-text.ts';
import { createServices, fakeLocalStore } from '../testing.ts';
import { type Texts, defineTexts } from './texts.ts';
import { TranslationService, injectTexts } from './translation-service.ts';

/** Every catalogue of the screens, by its name. */
async function catalogues(): Promise<[name: string, Texts][]> {
  const found: [string, Texts][] = [];
  for (const file of globSync('web/**/*texts.ts')) {
    const exports: Record<string, unknown> = await import(`${process.cwd()}/${file}`);
    for (const [name, value] of Object.entries(exports))
      if (name.endsWith('Texts')) found.push([name, value as Texts]);
  }
  return found;
}

test('folders may use one key for different texts', () => {
  fakeLocalStore();
  const services = createServices(() => null);
  const textsOf = (texts: Texts) => runInInjectionContext(services, () => injectTexts(texts));
  services.get(TranslationService).setLanguage('en');
  const sales = textsOf(defineTexts({ title: ['Sales', 'المبيعات'], save: ['Charge', 'قبض'] }));
  const stock = textsOf(defineTexts({ title: ['Stock', 'المخزون'] }));
  const said = [sales, stock].flatMap(t => [t('title'), t('save'), t('cancel')]);
  expect(said).toEqual(['Sales', 'Charge', 'Cancel', 'Stock', 'Save', 'Cancel']);
});

test('both languages fill in the same values', async () => {
  const values = (text: string) =>
    [...text.matchAll(/\{+(\w+)(?:\|[^}]*)?\}+/g)].map(([, name]) => name).sort();
  for (const [, texts] of await catalogues())
    for (const [key, [en, ar]] of Object.entries(texts)) expect([key, values(ar)]).toEqual([key, values(en)]);
});

test('each counted noun has all its forms', async () => {
  const forms = (text: string) =>
    [...text.matchAll(/\{\w+\|([^}]*)\}/g)].map(([, list]) => list!.split('|').length);
  for (const [, texts] of await catalogues())
    for (const [key, [en, ar]] of Object.entries(texts))
      expect([key, ...forms(en), ...forms(ar)]).toEqual([
        key,
        ...forms(en).map(() => 2),
        ...forms(ar).map(() => 4),
      ]);
});

test('no count stands before a noun of one form', async () => {
  for (const [, texts] of await catalogues())
    for (const [key, [en]] of Object.entries(texts))
      expect([key, en]).not.toEqual([key, expect.stringMatching(/\{(n|count)\}+ ([a-z]+ )?[a-z]{3,}s\b/)]);
});

test.each([
  ['en', ['0 invoices', '1 invoice', '2 invoices', '11 invoices', '1,000 invoices']],
  ['ar', ['0 فاتورة', 'فاتورة واحدة', 'فاتورتان', '11 فاتورة', '1,000 فاتورة']],
] as const)('a noun follows its number in %s', (language, expected) => {
  const text = { en: '{n|invoice|invoices}', ar: '{n|فاتورة واحدة|فاتورتان|فواتير|فاتورة}' }[language];
  expect([0, 1, 2, 11, '1,000'].map(n => fillText(text, { n }, language))).toEqual(expected);
});

test('counts days in Arabic as they are said', () => {
  const days = (n: number) => fillText('{n|يوم واحد|يومان|أيام|يوماً}', { n }, 'ar');
  expect([0, 3, 11, 100].map(days)).toEqual(['0 يوم', '3 أيام', '11 يوماً', '100 يوم']);
});

test('what a shop typed keeps its own direction, and an amount that of all amounts', () => {
  expect(fillText('الباقي {left}', { left: '-5,000 ل.س' }, 'ar')).toBe('الباقي \u2066-5,000 ل.س\u2069');
  const arabic = fillText('إرجاع {name} — #{id} من {n}', { name: 'Cola 2L', id: 22282, n: 3 }, 'ar');
  expect(arabic).toBe('إرجاع \u2068Cola 2L\u2069 — \u2068#22282\u2069 من 3');
  expect(fillText('Return {name} #{id}', { name: 'رز', id: 5 }, 'en')).toBe('Return \u2068رز\u2069 #5');
});
