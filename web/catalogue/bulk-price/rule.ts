import { usesScalarAmount } from '../../../domain/bulk-prices.ts';
import {
  type BulkPriceBasis,
  type BulkPriceMode,
  type BulkPriceUpdateRequest,
} from '../../../domain/records/bulk-price.ts';
import { type BulkPricePlan, buildAdjustments, isEntered } from './bulk-price-input-plan.ts';

/** Everything that was chosen and typed in the dialog. */
export interface Rule {
  categoryId: number | null;
  /** Empty: the whole category. */
  productIds: readonly number[];
  basis: BulkPriceBasis;
  mode: BulkPriceMode;
  plan: BulkPricePlan;
  /** The keys of the price groups; none until they are known. */
  keys: readonly string[];
  amount: number | null;
  values: Readonly<Record<string, number | null>>;
}

/** Null while there is nothing to send yet. */
export function buildRequest(rule: Rule): BulkPriceUpdateRequest | null {
  const { categoryId, productIds, basis, mode, plan, keys, amount, values } = rule;
  if (!keys.length || plan.fixedBlocked || (!productIds.length && !categoryId)) return null;
  const request = {
    categoryId: productIds.length ? null : categoryId,
    productIds: productIds.length ? [...productIds] : null,
    basis,
    mode,
    isPercentage: mode === 'PERCENTAGE',
  };
  if (usesScalarAmount(basis, mode)) return isEntered(amount, true) ? { ...request, amount } : null;
  const adjustments = buildAdjustments(plan, keys, amount, values);
  return Object.keys(adjustments).length ? { ...request, adjustments } : null;
}

interface EchoWords {
  newPrice: string;
  cost: string;
  currentPrice: string;
  perUnit: string;
  codeOf(key: string): string;
  /** Keeps an amount in one piece inside Arabic text. */
  isolate(text: string): string;
}

/** The rule in one line, such as "New price = cost + 30%". */
export function echoOf(rule: Rule, words: EchoWords): string {
  const { directPrice } = rule.plan;
  const amounts = enteredAmounts(rule).map(({ key, amount }) => {
    const code = key && words.codeOf(key);
    const size = Math.abs(amount).toLocaleString('en-US', { maximumFractionDigits: 6 });
    const sign = amount < 0 ? '-' : '+';
    if (directPrice) return words.isolate(`${size} ${code}`);
    if (rule.plan.perCurrencyInputs) return words.isolate(`${code} ${sign} ${size}`);
    return `${sign} ${words.isolate(size + (code ? ` ${code}` : '%'))}`;
  });
  const start = rule.basis === 'COST' ? words.cost : words.currentPrice;
  return [
    `${words.newPrice} =`,
    !directPrice && start,
    amounts.join(' · ') || '…',
    directPrice && amounts.length > 0 && words.perUnit,
  ]
    .filter(Boolean)
    .join(' ');
}

/** The amounts that count, each with its price group; a percentage has none. */
function enteredAmounts({
  basis,
  plan,
  keys,
  amount,
  values,
}: Rule): { key: string | null; amount: number }[] {
  const zeroCounts = plan.directPrice || (basis === 'COST' && !plan.perCurrencyInputs);
  const fields = plan.perCurrencyInputs
    ? keys.map(key => ({ key, amount: values[key] }))
    : [{ key: plan.fixedCurrencyKey, amount }];
  return fields.flatMap(({ key, amount }) => (isEntered(amount, zeroCounts) ? [{ key, amount }] : []));
}
