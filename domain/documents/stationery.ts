import type { ShopCurrencies } from '../money.ts';

export type Language = 'ar' | 'en';

/** What all printed documents of a shop have in common. */
export interface Stationery {
  language: Language;
  currencies: ShopCurrencies;
  shopName: string;
  phone1?: string;
  phone2?: string;
  address?: string;
  taxNumber?: string;
  /** The shop's colour: "#" and six hexadecimal digits. */
  color?: string;
  /** A picture as a data URL. */
  logo?: string;
  /** `@font-face` rules of the family "Document", for computers without Arabic letters. */
  fontFaces?: string;
}

/** Who makes the program: printed at the foot of every document for customers. */
export const maker = { website: 'sarvo.example', phone: '+963115550100' };

export const isRightToLeft = ({ language }: Stationery): boolean => language === 'ar';

export const textsIn =
  <Key extends string>(
    texts: Readonly<Record<Key, readonly [en: string, ar: string]>>,
    { language }: Stationery,
  ) =>
  (key: Key): string =>
    texts[key][language === 'ar' ? 1 : 0];
