const ARABIC_DIGITS = /[٠-٩۰-۹]/g;
const AMOUNT = /^[+-]?(\d+|\d{1,3}(,\d{3})+)?(\.\d*)?$/;

/** The text with Arabic digits turned into those that codes are stored with. */
export const latinDigits = (text: string): string =>
  text.replace(ARABIC_DIGITS, digit => String(digit.charCodeAt(0) & 0xf));

/** The number that a user typed, in either kind of digits and grouped or not; null for anything else. */
export function parseAmount(text: string): number | null {
  const plain = latinDigits(text).replaceAll('٫', '.').replaceAll('٬', ',').trim();
  return AMOUNT.test(plain) && /\d/.test(plain) ? Number(plain.replaceAll(',', '')) : null;
}
