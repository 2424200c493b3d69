import { latinDigits } from './digits.ts';

const ONE_LETTER: Record<string, string> = { أ: 'ا', إ: 'ا', آ: 'ا', ٱ: 'ا', ة: 'ه', ى: 'ي' };

/** A text as it is searched: without what writers of Arabic leave out, or write one way or the other. */
export const searchKey = (text: string): string =>
  latinDigits(text)
    .toLowerCase()
    .replace(/[أإآٱةى]|[\u064B-\u0652\u0640]/g, letter => ONE_LETTER[letter] ?? '');
