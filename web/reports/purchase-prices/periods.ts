import { isoDate } from '../../../domain/business-day.ts';
import { type Period, periodOf } from '../../core/ui/period.ts';

export type PurchasePricePreset =
  'last30Days' | 'last3Months' | 'last6Months' | 'thisYear' | 'allTime' | 'custom';

/** A day that an earlier month lacks counts on into the next one. */
export function purchasePeriod(preset: Exclude<PurchasePricePreset, 'custom'>, now = new Date()): Period {
  if (preset !== 'last3Months' && preset !== 'last6Months') return periodOf(preset, now);
  const months = preset === 'last3Months' ? 3 : 6;
  const from = new Date(now.getFullYear(), now.getMonth() - months, now.getDate());
  return { from: isoDate(from), to: isoDate(now) };
}
