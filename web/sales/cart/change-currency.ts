import { convertToday, round6 } from '../../../domain/money.ts';
import { type LookupProduct } from '../../../domain/records/product.ts';
import { type Catalogue } from '../../catalogue/shared/catalogue.ts';
import { pricingCurrency } from '../../core/currency/pricing-currency.ts';
import { type CartMoney, isSameMoney, roundTyped } from '../../core/currency/typed-money.ts';
import { type Cart } from './cart.ts';

/**
 * The cart with everything typed in it expressed in other money. Goods priced in a currency of their own keep that
 * price and follow its rate; everything else keeps what it is worth in the base currency.
 */
export function expressIn(cart: Cart, money: CartMoney, catalogue: Catalogue): Cart {
  const from = cart.money;
  if (isSameMoney(from, money)) return cart;

  /** Out at the old rates, in at the new ones, by way of a currency that keeps the amount's worth. */
  const through = (code: string, amount: number): number =>
    convertToday(money.shop, convertToday(from.shop, amount, from.code, code), code, money.code);

  const convert = <T extends number | null | undefined>(amount: T) =>
    typeof amount === 'number' ? roundTyped(money, through(money.shop.base, amount)) : amount;

  const convertPrice = (price: number | null, product: LookupProduct | undefined) => {
    if (price === null) return null;
    const code = pricingCurrency(money.shop, product?.pricingCurrency);
    const exact = through(code, price);
    const isShort = !product?.pricingCurrency || code === money.code;
    // A price too small for the currency's decimals is still a price.
    return (isShort && roundTyped(money, exact)) || round6(exact);
  };

  return {
    ...cart,
    money,
    lines: cart.lines.map(line => ({
      ...line,
      price: convertPrice(line.price, catalogue.get(line.productId)),
      cost: convert(line.cost),
    })),
    discount:
      cart.discount.type === 'FIXED'
        ? { ...cart.discount, value: convert(cart.discount.value) }
        : cart.discount,
    amountToCharge: convert(cart.amountToCharge),
    paid: convert(cart.paid),
  };
}
