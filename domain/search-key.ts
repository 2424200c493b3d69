import { latinDigits } from './digits.ts';

const ONE_LETTER: Record<string, string> = { أ: 'ا', إ: 'ا', آ: 'ا', ٱ: 'ا', ة: 'ه', ى: 'ي' };

/**
 * A text as it is searched: without what writers of Arabic leave out, or write one way or the other, and without the marks
 * that keep a name in its order, which are copied along with it.
 */
export const searchKey = (text: string): string =>
  latinDigits(text)
    .toLowerCase()
    .replace(/[أإآٱةى]|[\u064B-\u0652\u0640\u200E\u200F\u2066-\u2069]/g, letter => ONE_LETTER[letter] ?? '');
