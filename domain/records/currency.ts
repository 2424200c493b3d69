import type { ExtraCurrency } from '../money.ts';

/** The currencies a shop works in, as every screen reads them. */
export interface ShopCurrenciesRecord {
  baseCurrency: string;
  secondCurrency?: string;
  /** The side of the base and second pair that their rate is quoted per. */
  rateUnit?: string;
  extra: ExtraCurrency[];
  decimals: Readonly<Record<string, number>>;
}

export interface CurrencyRequest {
  code: string;
  rate: number;
}

/** The rate between base and second currency, and whether somebody set it or it was taken from past documents. */
export interface SharedRate {
  rate?: number;
  source: 'SETTING' | 'TRANSACTION' | 'NONE';
  rateUnit?: string;
  updatedAt?: string;
}
