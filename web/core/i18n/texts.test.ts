import { globSync } from 'node:fs';
import { expect, test } from 'vitest';
import { type Texts } from './texts.ts';

type Text = Texts[string];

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

test('a key has one text, wherever it is used', async () => {
  const first = new Map<string, [catalogue: string, Text]>();
  const defined: string[] = [];
  for (const [catalogue, texts] of await catalogues())
    for (const [key, text] of Object.entries(texts)) {
      const [where, known] = first.get(key) ?? [];
      if (!known) first.set(key, [catalogue, text]);
      else if (known !== text) defined.push(`${key}: ${where}, ${catalogue}`);
    }
  expect(first.size).toBeGreaterThan(900);
  expect(defined, 'defined twice; texts that several features use stand in coreTexts').toEqual([]);
});

test('both languages fill in the same values', async () => {
  const values = (text: string) => [...text.matchAll(/\{+(\w+)\}+/g)].map(([, name]) => name).sort();
  for (const [, texts] of await catalogues())
    for (const [key, [en, ar]] of Object.entries(texts)) expect([key, values(ar)]).toEqual([key, values(en)]);
});
