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

/** The character on a US keyboard, which scanners type on: under an Arabic layout their letters would turn Arabic. */
export function scannedCharacter({ key, code, shiftKey }: KeyPress): string {
  if (/^Key[A-Z]$/.test(code)) return shiftKey ? code.slice(3) : code.slice(3).toLowerCase();
  return others[code]?.[shiftKey ? 1 : 0] ?? key;
}
