import { isKnownCurrency } from '../../../domain/currencies.ts';
import { type ExtraCurrency } from '../../../domain/money.ts';
import { type ShopCurrenciesRecord } from '../../../domain/records/currency.ts';
import { localStore } from '../local-store.ts';

/** The shop's currencies and rate as this device last knew them, for a start while the backend doesn't answer. */

const RATE_KEY = 'currency_rate';
const EXTRAS_KEY = 'currency_extra';
const MAIN_KEY = 'currency_main';

type MainRecord = Omit<ShopCurrenciesRecord, 'extra'>;

export const isRate = (rate: unknown): rate is number =>
  typeof rate === 'number' && Number.isFinite(rate) && rate > 0;

/** The stored rate, or 0. */
export function storedRate(): number {
  const rate = Number(localStore.text(RATE_KEY));
  return isRate(rate) ? rate : 0;
}

export const storeRate = (rate: number): boolean => localStore.write(RATE_KEY, rate);

const isMainRecord = (value: unknown): value is MainRecord =>
  isKnownCurrency((value as Partial<MainRecord> | null)?.baseCurrency);

const isExtraList = (value: unknown): value is ExtraCurrency[] =>
  Array.isArray(value) && value.every(entry => isKnownCurrency((entry as ExtraCurrency | null)?.code));

export function storedCurrencies(): ShopCurrenciesRecord | null {
  const main = localStore.read(MAIN_KEY, isMainRecord);
  return main && { ...main, extra: localStore.read(EXTRAS_KEY, isExtraList) ?? [] };
}

export function storeCurrencies({ extra, ...main }: ShopCurrenciesRecord): void {
  localStore.write(MAIN_KEY, main);
  localStore.write(EXTRAS_KEY, extra);
}
