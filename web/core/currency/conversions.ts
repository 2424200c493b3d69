import { currencyInfo, normalizeCode } from '../../../domain/currencies.ts';
import {
  type ShopCurrencies,
  convert,
  convertToday,
  isShopCurrency,
  rateMeant,
} from '../../../domain/money.ts';
import { pricingCurrency } from './pricing-currency.ts';

type Code = string | null | undefined;

/** An amount between two currencies, one of them the base, at a given rate. Never rounds. */
export function convertAt(
  shop: ShopCurrencies,
  amount: number,
  from: string,
  to: string,
  rate: number,
): number {
  const code = from === shop.base ? to : from;
  return convert(shop, amount, from, to, rateMeant(shop, code, rate, code));
}

/** A price in the currency that a product is priced in, expressed in another one. Never rounds. */
export const fromPricing = (shop: ShopCurrencies, price: number, pricing: Code, code: string): number =>
  convertToday(shop, price, pricingCurrency(shop, pricing), code);

export const toPricing = (shop: ShopCurrencies, amount: number, pricing: Code, code: string): number =>
  convertToday(shop, amount, code, pricingCurrency(shop, pricing));

/** What somebody owes: in the base currency and, when there is one, in the currency it arose in. */
interface Balance {
  base: number;
  own: number | null | undefined;
  ownCurrency: Code;
}

/** A balance in the currency it arose in, when there is one, else in the currency its party prefers. */
export function balanceShown(shop: ShopCurrencies, { base, own, ownCurrency }: Balance, preferred: Code) {
  if (own != null && currencyInfo(ownCurrency)) return { amount: own, code: normalizeCode(ownCurrency) };
  const code = preferred && isShopCurrency(shop, preferred) ? preferred : shop.base;
  return { amount: convertToday(shop, base, shop.base, code), code };
}
