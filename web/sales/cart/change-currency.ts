import { normalizeCode } from '../../../domain/currencies.ts';
import { type ShopCurrencies, convertToday, isShopCurrency, rateFor } from '../../../domain/money.ts';
import { type Catalogue, packagingOf } from '../../catalogue/shared/catalogue.ts';
import { pricingCurrency } from '../../core/currency/pricing-currency.ts';
import { type CartMoney, isSameMoney, roundTyped } from '../../core/currency/typed-money.ts';
import { type Cart, type CartLine } from './cart.ts';
import { type LineAmount, askedPrice } from './prices.ts';

/** What nobody has heard yet is 0, or 1 for the shared rate. */
const hasRate = (shop: ShopCurrencies, code: string): boolean =>
  code === shop.base || ![0, 1].includes(rateFor(shop, code));

function atNewRates(set: LineAmount | null, before: ShopCurrencies, now: ShopCurrencies): LineAmount | null {
  if (!set?.follows) return set;
  const { price, currency, follows } = set;
  const codes = [pricingCurrency(before, currency), follows] as const;
  if (![before, now].every(shop => codes.every(code => hasRate(shop, code)))) return set;
  const worth = convertToday(before, price, ...codes);
  return convertToday(now, price, ...codes) === worth ? set : { price: worth, currency: follows };
}

const isForeign = (shop: ShopCurrencies, set: LineAmount | null): boolean =>
  !!set?.currency && !isShopCurrency(shop, normalizeCode(set.currency));

/** Lines with an amount in a currency that the shop no longer has. */
export const foreignLines = ({ lines }: Cart, shop: ShopCurrencies): CartLine[] =>
  lines.filter(({ price, cost }) => isForeign(shop, price) || isForeign(shop, cost));

/**
 * The cart in other money. Another currency changes nothing that was set on its lines; a new rate changes what was typed
 * there, so that it keeps its worth. An amount in a currency that the shop no longer has is never taken for another one:
 * the line gets the catalogue's price.
 */
export function expressIn(cart: Cart, money: CartMoney, catalogue: Catalogue): Cart {
  const from = cart.money;
  if (isSameMoney(from, money)) return cart;

  const { base } = money.shop;
  /** Out at the old rates, in at the new ones. */
  const convert = <T extends number | null | undefined>(amount: T) =>
    typeof amount === 'number'
      ? roundTyped(
          money,
          convertToday(money.shop, convertToday(from.shop, amount, from.code, base), base, money.code),
        )
      : amount;

  const amountOn = (set: LineAmount | null, instead: () => LineAmount | null) =>
    isForeign(money.shop, set) ? instead() : atNewRates(set, from.shop, money.shop);
  const lineIn = (line: CartLine): CartLine => {
    const packaging = () => packagingOf(catalogue.get(line.productId), line.packagingId);
    const price = amountOn(line.price, () => askedPrice(cart, packaging()));
    const cost = amountOn(line.cost, () => null);
    return price === line.price && cost === line.cost ? line : { ...line, price, cost };
  };

  return {
    ...cart,
    money,
    lines: cart.lines.map(lineIn),
    discount:
      cart.discount.type === 'FIXED'
        ? { ...cart.discount, value: convert(cart.discount.value) }
        : cart.discount,
    amountToCharge: convert(cart.amountToCharge),
    paid: convert(cart.paid),
  };
}
