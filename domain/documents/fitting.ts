import { type Content, html } from './html.ts';

/**
 * No figure may be cut, and a document can't measure itself: it holds no code. So each table says how many times the
 * height of its letters it is wide at least, and its letters get smaller where that is more than the paper has.
 */
export const fitted = (columns: readonly number[]): string =>
  `--width: ${columns.reduce((sum, width) => sum + width, 0).toFixed(1)}`;

/** A column of names, whose words may break anywhere. */
export const NAME_WIDTH = 9;
const PADDING = 1.1;

/** A column of these contents. Amounts stand further from what is before them. */
export const columnWidth = (contents: readonly Content[], isNumber = true): number =>
  contents.reduce<number>((widest, content) => Math.max(widest, widthOf(content)), 0) +
  PADDING * (isNumber ? 1.5 : 1);

/** The width of the longest part that stays on one line, rather too much than too little. */
function widthOf(content: Content): number {
  const { markup } = html`${content}`;
  let widest = 0;
  for (const [, whole, words = ''] of markup.matchAll(
    /<bdi (?:dir="ltr"|class="whole")>([^<]*)|<[^>]*>|([^<]+)/g,
  )) {
    for (const part of whole === undefined ? words.split(/[ \n]+/) : [whole]) {
      widest = Math.max(widest, widthOfText(part.replace(/&#?\w+;/g, '&')));
    }
  }
  return widest;
}

const widthOfText = (text: string): number =>
  [...text].reduce((sum, letter) => sum + (letterWidths.find(([kind]) => kind.test(letter))?.[1] ?? 0.58), 0);

const letterWidths: readonly (readonly [kind: RegExp, width: number])[] = [
  [/[ .,:;|/()-]/, 0.34],
  [/[A-Z]/, 0.72],
  [/[سشصض]/, 1],
  [/[\u0600-\u06ff]/, 0.48],
];
