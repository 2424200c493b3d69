import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { parseNotes } from './shared/release-notes.ts';

it.each([
  ['ignored [EN]\r\n- One\r\n* Two\n\n-\n[AR]\n• واحد\n--two', ['One', 'Two'], ['واحد', '-two']],
  ['[EN]\n- One\n[AR]\n', ['One'], ['One']],
  ['[AR]\nواحد\n[EN]\nOne', ['[AR]', 'واحد', '[EN]', 'One'], ['[AR]', 'واحد', '[EN]', 'One']],
  ['Plain', ['Plain'], ['Plain']],
  [7, [], []],
])('the change log %j is cut into the points of a language', (changelogText, english, arabic) => {
  expect(parseNotes({ changelogText }, 'en').bullets).toEqual(english);
  expect(parseNotes({ changelogText }, 'ar').bullets).toEqual(arabic);
});

it('the notes that this version brings are its own, and say the same in both languages', () => {
  const read = (file: string) => JSON.parse(readFileSync(file, 'utf8')) as Record<string, unknown>;
  const notes = read('assets/release-notes.json');
  const [english, arabic] = (['en', 'ar'] as const).map(language => parseNotes(notes, language));
  expect(english!.version).toBe(read('package.json')['version']);
  expect(english!.bullets.length).toBeGreaterThan(0);
  expect(arabic!.bullets).toHaveLength(english!.bullets.length);
  expect(arabic!.bullets).not.toEqual(english!.bullets);
});
