import { searchKey } from '../../domain/search-key.ts';
import { containing } from './db.ts';

/** What `searchKey` takes for one letter. */
const WRITINGS: Record<string, string> = { ا: 'اأإآٱ', ه: 'هة', ي: 'يى' };

const writingsOf = (letter: string): string =>
  WRITINGS[letter] ??
  (/\d/.test(letter)
    ? letter + String.fromCharCode(0x660 + Number(letter), 0x6f0 + Number(letter))
    : letter + letter.toUpperCase());

/**
 * Whether a column has the text of `finding` somewhere, however its Arabic letters and digits are written. That comparison
 * is slow, so the quick ones come first: most names have the text as it is, or nothing like it.
 */
export const has = (column: string): string =>
  `(instr(${column}, :text) OR (${column} LIKE :rough ESCAPE '\\' AND ${column} GLOB :exact))`;

/** The parameters for `has`. */
export function finding(text: string): { text: string; rough: string; exact: string } {
  const key = searchKey(text);
  return {
    text: key,
    rough: containing(key).replace(/[اهي\d]/g, '_'),
    exact: `*${key.replace(/[اهي\da-z*?[]/g, letter => `[${writingsOf(letter)}]`)}*`,
  };
}
