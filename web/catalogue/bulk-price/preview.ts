import {
  type BulkPricePreview,
  type BulkPriceRow,
  type BulkPriceSkip,
  type BulkPriceSkipReason,
} from '../../../domain/records/bulk-price.ts';
import { type bulkPriceTexts } from './texts.ts';

const FEW = 3;

const isFirstPrice = ({ oldPrice }: BulkPriceRow): boolean => oldPrice === null;

/** A few of the new prices: first those of units that had none. */
export const sampleRows = ({ rows }: BulkPricePreview): BulkPriceRow[] =>
  rows.toSorted((a, b) => Number(isFirstPrice(b)) - Number(isFirstPrice(a))).slice(0, FEW);

export const countFirstPrices = ({ rows }: BulkPricePreview): number => rows.filter(isFirstPrice).length;

/** What wasn't repriced for one reason, with the first few names. */
interface SkipGroup {
  reason: keyof typeof bulkPriceTexts;
  currency: string;
  count: number;
  names: string[];
}

const reasons: Record<BulkPriceSkipReason, keyof typeof bulkPriceTexts> = {
  COST_IS_ZERO: 'bulkSkipCostIsZero',
  CURRENCY_MISMATCH: 'bulkSkipCurrencyMismatch',
  NO_PRICE_CONFIGURED: 'bulkSkipNoPrice',
  SYSTEM_PRODUCT: 'bulkSkipSystemProduct',
  WOULD_BE_NON_POSITIVE: 'bulkSkipNonPositive',
  NO_ADJUSTMENT_SUPPLIED: 'bulkSkipNoAdjustment',
  PRICE_CURRENCY_CONFLICT: 'bulkSkipPriceCurrencyConflict',
};

/** In the order in which the reasons first appear. A missing amount is a reason of its own in each currency. */
export function groupSkips(skipped: readonly BulkPriceSkip[]): SkipGroup[] {
  const groups = new Map<string, SkipGroup>();
  for (const { skipReason, currency, productName } of skipped) {
    const key = skipReason === 'NO_ADJUSTMENT_SUPPLIED' ? `${skipReason} ${currency}` : skipReason;
    const group = groups.get(key) ?? {
      reason: reasons[skipReason] ?? 'bulkSkipUnknown',
      currency: currency ?? '',
      count: 0,
      names: [],
    };
    groups.set(key, group);
    group.count++;
    if (group.names.length < FEW && !group.names.includes(productName)) group.names.push(productName);
  }
  return [...groups.values()];
}
