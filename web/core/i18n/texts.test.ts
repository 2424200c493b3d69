import { globSync } from 'node:fs';
import { runInInjectionContext } from '@angular/core';
import { expect, test } from 'vitest';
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
  const values = (text: string) => [...text.matchAll(/\{+(\w+)\}+/g)].map(([, name]) => name).sort();
  for (const [, texts] of await catalogues())
    for (const [key, [en, ar]] of Object.entries(texts)) expect([key, values(ar)]).toEqual([key, values(en)]);
});
