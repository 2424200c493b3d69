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

/** Whether a column of phone numbers has what `phonePart` answers somewhere, whether they are written with 0 or +963. */
export const hasPhone = (column: string): string =>
  `(:phone <> '' AND instr(
      '0' || ltrim(CASE WHEN ${column} GLOB '+963*' THEN substr(${column}, 5)
                        WHEN ${column} GLOB '00963*' THEN substr(${column}, 6) ELSE ${column} END, '+0'), :phone))`;

/** The parameters for `has`. */
export function finding(text: string): { text: string; rough: string; exact: string } {
  const key = searchKey(text);
  return {
    text: key,
    rough: containing(key).replace(/[اهي\d]/g, '_'),
    exact: `*${key.replace(/[اهي\da-z*?[]/g, letter => `[${writingsOf(letter)}]`)}*`,
  };
}
