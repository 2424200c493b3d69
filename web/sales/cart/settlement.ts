import { rateFor, round6 } from '../../../domain/money.ts';
import { type DocumentCurrency, discountOn, isWithinCap, totalOf } from '../../../domain/pricing.ts';
import { type Cart } from './cart.ts';
import { type CartMoney, fromBase, roundTyped } from './money.ts';

export interface SettlementRules {
  /** Whether clients may owe the shop, and use what it owes them. */
  hasClientLedger: boolean;
  /** How far the amount charged may differ from the computed total; 0 sets no limit. */
  roundingCap: number;
}

/** Who pays how much of a sale. Amounts are in the cart's money unless they say "base". */
export interface Settlement {
  discountBase: number;
  computedTotal: number;
  toCharge: number;
  /** What is charged above (or below) the computed total. */
  rounding: number;
  isRoundingAllowed: boolean;
  /** The client's credit, as far as clients may use it. */
  credit: number;
  /** What the cashier has to collect. */
  due: number;
  /** What goes into the drawer; never more than is due. */
  paid: number;
  change: number;
  shortfall: number;
  problem: 'debtRequiresPartySelection' | 'shortfallRequiresSettlement' | null;
}

export const documentCurrency = ({ code, shop }: CartMoney): DocumentCurrency => ({
  code,
  rate: rateFor(shop, code),
});

export function settle(cart: Cart, subtotalBase: number, rules: SettlementRules): Settlement {
  const { money } = cart;
  const exact = (amount: number) => roundTyped(money, amount);
  const currency = documentCurrency(money);

  const discountBase = discountOn(money.shop, subtotalBase, cart.discount, currency);
  const computed = round6(subtotalBase - discountBase);
  const computedTotal = totalOf(money.shop, computed, currency).totalNative;
  const toCharge = totalOf(money.shop, computed, currency, cart.amountToCharge).totalNative;
  const rounding = exact(toCharge - computedTotal);

  const credit = rules.hasClientLedger ? Math.max(0, exact(fromBase(money, cart.credit))) : 0;
  const due = Math.max(0, exact(toCharge - credit));
  const given = cart.paid === null ? due : exact(cart.paid);
  const paid = Math.min(given, due);
  const shortfall = exact(due - paid);

  return {
    discountBase,
    computedTotal,
    toCharge,
    rounding,
    isRoundingAllowed: isWithinCap(rounding, rules.roundingCap),
    credit,
    due,
    paid,
    change: exact(given - paid),
    shortfall,
    problem: shortfall > 0 ? problemOf(cart, rules) : null,
  };
}

function problemOf(cart: Cart, { hasClientLedger }: SettlementRules): Settlement['problem'] {
  if (!hasClientLedger) return 'shortfallRequiresSettlement';
  return cart.client ? null : 'debtRequiresPartySelection';
}
