import { round6 } from '../../../domain/money.ts';
import {
  type CommissionType,
  type ConsignmentExpenseType,
  type ConsignmentLot,
  type ConsignmentLotItem,
  type ConsignmentStatus,
} from '../../../domain/records/consignment.ts';

export const COMMISSIONS = {
  PERCENTAGE: 'consignmentCommissionPercentage',
  FIXED_PER_UNIT: 'consignmentCommissionFixedPerUnit',
  FIXED_TOTAL: 'consignmentCommissionFixedTotal',
} as const satisfies Record<CommissionType, string>;

export const COMMISSION_TYPES = Object.keys(COMMISSIONS) as CommissionType[];

export const EXPENSE_TYPES: readonly ConsignmentExpenseType[] = ['LOADING', 'TRANSPORT', 'STORAGE', 'OTHER'];

export const STATUS_BADGES: Record<ConsignmentStatus, string> = {
  OPEN: 'success',
  SETTLED: '',
  CANCELLED: 'danger',
};

export const soldOf = ({ quantityReceived, quantityRemaining }: ConsignmentLotItem): number =>
  round6(quantityReceived - quantityRemaining);

/** Of all that came with the lot, in whole percent. */
export function soldPercentage({ items }: Pick<ConsignmentLot, 'items'>): number {
  const received = items.reduce((sum, item) => sum + item.quantityReceived, 0);
  const sold = items.reduce((sum, item) => sum + soldOf(item), 0);
  return received > 0 ? Math.round((sold / received) * 100) : 0;
}
