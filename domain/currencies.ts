import { DecimalComma } from './digits.ts';
import { type Language } from './language.ts';

export interface CurrencyInfo {
  code: string;
  nameEn: string;
  nameAr: string;
  symbolEn: string;
  symbolAr: string;
  decimals: number;
  /** Counted in whole units in everyday use. */
  wholeUnits: boolean;
  /** The worth of one unit among these currencies, 1 for the strongest: a rate is quoted per unit of the stronger side. */
  rank: number;
  /** Keeps its value over the years, so that old prices can be compared with new ones. */
  isStable: boolean;
}

const LOSING_VALUE = ['SYP', 'TRY', 'EGP', 'LBP'];

const row = (
  code: string,
  nameEn: string,
  nameAr: string,
  symbolEn: string,
  symbolAr: string,
  decimals: number,
  rank: number,
): CurrencyInfo => ({
  code,
  nameEn,
  nameAr,
  symbolEn,
  symbolAr,
  decimals,
  wholeUnits: decimals === 0,
  rank,
  isStable: !LOSING_VALUE.includes(code),
});

export const CURRENCIES: readonly CurrencyInfo[] = [
  row('USD', 'US dollar', 'دولار أمريكي', '$', '$', 2, 3),
  row('EUR', 'Euro', 'يورو', '€', '€', 2, 2),
  row('SYP', 'Syrian pound', 'ليرة سورية', 'SYP', 'ل.س', 0, 8),
  row('TRY', 'Turkish lira', 'ليرة تركية', '₺', '₺', 2, 6),
  row('EGP', 'Egyptian pound', 'جنيه مصري', 'EGP', 'ج.م', 2, 7),
  row('IQD', 'Iraqi dinar', 'دينار عراقي', 'IQD', 'د.ع', 0, 9),
  row('LBP', 'Lebanese pound', 'ليرة لبنانية', 'LBP', 'ل.ل', 0, 10),
  row('JOD', 'Jordanian dinar', 'دينار أردني', 'JOD', 'د.أ', 3, 1),
  row('SAR', 'Saudi riyal', 'ريال سعودي', 'SAR', 'ر.س', 2, 5),
  row('AED', 'UAE dirham', 'درهم إماراتي', 'AED', 'د.إ', 2, 4),
];

const byCode = new Map(CURRENCIES.map(currency => [currency.code, currency]));

/** A code as it is stored and compared: trimmed, in capitals. */
export const normalizeCode = (code: string | null | undefined): string => (code ?? '').trim().toUpperCase();

export const currencyInfo = (code: string | null | undefined): CurrencyInfo | undefined =>
  byCode.get(normalizeCode(code));

/** How a sentence names a currency: by its code, in Arabic by the symbol of its amounts. */
export const currencyInText = (code: string, language: Language): string =>
  (language === 'ar' && currencyInfo(code)?.symbolAr) || code;

export const isKnownCurrency = (code: string | null | undefined): boolean => currencyInfo(code) !== undefined;

/** The currency of the two in whose units their rate is quoted. */
export const strongerCurrency = (a: string, b: string): string =>
  (currencyInfo(a)?.rank ?? Infinity) <= (currencyInfo(b)?.rank ?? Infinity) ? a : b;

/** For the typed rate between two currencies: only the weak ones are quoted in thousands. */
export const rateComma = (a: string | null, b: string | null): DecimalComma =>
  new DecimalComma([a, b].some(code => (currencyInfo(code)?.rank ?? Infinity) > 5));
