/** Arabic-Indic and Persian digits as Latin ones, everything else as it is. */
export const latinDigits = (text: string): string =>
  text.replace(/[٠-٩۰-۹]/g, digit => String(digit.charCodeAt(0) & 15));

/** 7 as "07". */
export const twoDigits = (value: number): string => String(value).padStart(2, '0');

const AMOUNT = /^[+-]?(\d+|[1-9]\d{0,2}(,\d{3})+)?(\.\d*)?$/;
const DECIMAL_COMMA = /^([+-]?\d*)[,،](\d*)$/;

/** As many write in Europe: 1.250,50 or 1.250.000. */
const GROUPED_BY_POINTS = /^[+-]?\d{1,3}(\.\d{3})+(,\d*)?$/;

/** The number that a user typed, in either kind of digits and grouped or not; null for anything else. */
export function parseAmount(text: string): number | null {
  const plain = latinDigits(text).replaceAll('٫', '.').replaceAll('٬', ',').trim();
  return AMOUNT.test(plain) && /\d/.test(plain) ? Number(plain.replaceAll(',', '')) : null;
}

/** Reads "12,5" as 12.5 once it is typed, in a field that groups digits by commas, too. */
export class DecimalComma {
  private readonly mayGroup: boolean;
  private isGrouped = false;

  /** Where no number reaches a thousand, "1,085" has a decimal comma, too. */
  constructor(mayGroup = true) {
    this.mayGroup = mayGroup;
  }

  /** Has to see the text whenever it changes: "25,00" may be what is left of "25,000". */
  watch(text: string): void {
    if (!/[,٬،]/.test(text)) this.isGrouped = false;
    else if (parseAmount(text) !== null) this.isGrouped = true;
  }

  /** With a point in the place of what can only be a decimal comma, and without what only groups digits. */
  read(text: string): string {
    if (parseAmount(text) !== null && (this.mayGroup || !/[,٬،]/.test(text))) return text;
    const plain = latinDigits(text).trim();
    if (GROUPED_BY_POINTS.test(plain)) return plain.replaceAll('.', '').replace(',', '.');
    if (this.mayGroup && this.isGrouped) return text.replace(/[,٬]/g, '');
    return plain.replace(DECIMAL_COMMA, '$1.$2');
  }
}

/** As `parseAmount`, for a text that nobody groups while it is typed: "12,5" is 12.5. */
export const parseTyped = (text: string): number | null => parseAmount(new DecimalComma().read(text));
