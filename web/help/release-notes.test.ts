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
