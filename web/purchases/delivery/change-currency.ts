import { convertToday, round6 } from '../../../domain/money.ts';
import { type Catalogue } from '../../catalogue/shared/catalogue.ts';
import { type CartMoney, isSameMoney, roundTyped } from '../../core/currency/typed-money.ts';
import { ownCurrency } from './costs.ts';
import { type Delivery } from './delivery.ts';

/**
 * The delivery with everything typed in it expressed in other money. A new rate alone changes no amount: what the
 * supplier asks in dollars stays so many dollars. Goods priced in a currency of their own keep theirs.
 */
export function expressIn(delivery: Delivery, money: CartMoney, catalogue: Catalogue): Delivery {
  const from = delivery.money;
  if (isSameMoney(from, money)) return delivery;
  if (from.code === money.code) return { ...delivery, money };

  const exact = (amount: number) => convertToday(money.shop, amount, from.code, money.code);
  const convert = <T extends number | null | undefined>(amount: T) =>
    typeof amount === 'number' ? roundTyped(money, exact(amount)) : amount;
  /** Costs keep their worth, however many units are bought. */
  const convertUnit = (amount: number | null) => {
    if (!amount) return amount;
    const whole = round6(exact(amount));
    const short = roundTyped(money, whole);
    return Math.abs(short - whole) <= whole * 1e-6 ? short : whole;
  };

  return {
    ...delivery,
    money,
    lines: delivery.lines.map(line =>
      ownCurrency(money, catalogue.get(line.productId))
        ? line
        : { ...line, cost: convertUnit(line.cost), sellingPrice: convertUnit(line.sellingPrice) },
    ),
    discount:
      delivery.discount.type === 'FIXED'
        ? { ...delivery.discount, value: convert(delivery.discount.value) }
        : delivery.discount,
    extraCosts: delivery.extraCosts.map(cost => ({ ...cost, amount: convert(cost.amount) })),
    amountToCharge: null,
    paid: convert(delivery.paid),
  };
}
