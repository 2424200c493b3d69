/** Arabic-Indic and Persian digits as Latin ones, everything else as it is. */
export const latinDigits = (text: string): string =>
  text.replace(/[٠-٩۰-۹]/g, digit => String(digit.charCodeAt(0) & 15));

/** 7 as "07". */
export const twoDigits = (value: number): string => String(value).padStart(2, '0');

const AMOUNT = /^[+-]?(\d+|\d{1,3}(,\d{3})+)?(\.\d*)?$/;

/** The number that a user typed, in either kind of digits and grouped or not; null for anything else. */
export function parseAmount(text: string): number | null {
  const plain = latinDigits(text).replaceAll('٫', '.').replaceAll('٬', ',').trim();
  return AMOUNT.test(plain) && /\d/.test(plain) ? Number(plain.replaceAll(',', '')) : null;
}
