import '@angular/compiler';
import { globSync } from 'node:fs';
import { expect, test } from 'vitest';
import { type Texts } from '../../core/i18n/texts.ts';
import { type HelpArticle } from './article.ts';
import { helpArticles } from './articles.ts';

/** What the articles quote as something to type, not as something on the screen. */
const examples = new Set([
  'مشروبات',
  'منظفات',
  'معلبات',
  'كولا 330 مل',
  'كرتونة',
  'جملة',
  'العربية',
  'Drinks',
  'Cleaning',
  'Canned Food',
  'Cola 330 ml',
  'Carton',
  'Wholesale',
  'English',
]);

const quoted = (text: string): string[] => [...text.matchAll(/«([^»]+)»|“([^”]+)”/g)].map(m => m[1] ?? m[2]!);

const textsOf = ({ ar, en }: HelpArticle): [ar: string, en: string] => [
  [...ar.steps, ar.tip].join(' '),
  [...en.steps, en.tip].join(' '),
];

test('buttons and screens are called what they are called', async () => {
  const labels = new Set<string>(examples);
  for (const file of globSync('web/**/*texts.ts')) {
    const exports: Record<string, unknown> = await import(`${process.cwd()}/${file}`);
    for (const [name, texts] of Object.entries(exports))
      if (name.endsWith('Texts')) for (const label of Object.values(texts as Texts).flat()) labels.add(label);
  }
  const unknown = helpArticles.flatMap(article =>
    textsOf(article)
      .flatMap(quoted)
      .filter(name => !labels.has(name))
      .map(name => `${article.id}: ${name}`),
  );
  expect(unknown).toEqual([]);
});

test('both languages say the same, step by step', () => {
  for (const { id, ar, en, stepLinks = [] } of helpArticles) {
    expect([id, ar.steps.length, !!ar.tip]).toEqual([id, en.steps.length, !!en.tip]);
    expect(stepLinks.length).toBeLessThanOrEqual(en.steps.length);
  }
  expect(new Set(helpArticles.map(({ id }) => id)).size).toBe(helpArticles.length);
});
