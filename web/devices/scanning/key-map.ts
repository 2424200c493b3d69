const digits = [')', '!', '@', '#', '$', '%', '^', '&', '*', '('];

/** Keys beside the letters on a US keyboard, plain and with Shift. */
const others: Readonly<Record<string, readonly [plain: string, shifted: string]>> = {
  ...Object.fromEntries(digits.map((shifted, digit) => [`Digit${digit}`, [String(digit), shifted] as const])),
  Minus: ['-', '_'],
  Equal: ['=', '+'],
  BracketLeft: ['[', '{'],
  BracketRight: [']', '}'],
  Semicolon: [';', ':'],
  Quote: ["'", '"'],
  Backquote: ['`', '~'],
  Backslash: ['\\', '|'],
  Comma: [',', '<'],
  Period: ['.', '>'],
  Slash: ['/', '?'],
  Space: [' ', ' '],
};

export interface KeyPress {
  /** What the active keyboard layout makes of the key. */
  key: string;
  /** Which key it is. */
  code: string;
  shiftKey: boolean;
}

/**
 * The character on a US keyboard, which scanners type on: under an Arabic layout their letters would turn Arabic. Null for
 * keys without one.
 */
export function scannedCharacter({ key, code, shiftKey }: KeyPress): string | null {
  if (/^Key[A-Z]$/.test(code)) return shiftKey ? code.slice(3) : code.slice(3).toLowerCase();
  return others[code]?.[shiftKey ? 1 : 0] ?? (isCharacter(key) ? key : null);
}

/** Keys that type two letters at once on an Arabic keyboard; browsers don't say which. */
const ligatures: Readonly<Record<string, readonly [plain: string, shifted: string]>> = {
  KeyB: ['لا', 'لآ'],
  KeyG: ['ل', 'لأ'],
  KeyT: ['ف', 'لإ'],
};

/** What the key has typed under the active layout. */
export const typedText = ({ key, code, shiftKey }: KeyPress): string =>
  isCharacter(key) ? key : (ligatures[code]?.[shiftKey ? 1 : 0] ?? key);

const isCharacter = (key: string): boolean => [...key].length === 1;
