import type { DiscountType } from '../pricing.ts';

export type PurchaseStatus = 'RECEIVED' | 'CANCELLED';

/** Amounts are in the base currency; those marked "own" are in the purchase's `currencyMode`. */
export interface Purchase {
  id: number;
  /** A return sends goods back to the supplier. */
  type: 'PURCHASE' | 'RETURN';
  status: PurchaseStatus;
  editable?: boolean;
  supplierId?: number | null;
  supplierName?: string | null;
  purchaseDate: string;
  notes?: string | null;
  currencyMode?: string | null;
  currencyRate?: number | null;
  /** Own: what was charged. */
  totalAmount?: number;
  /** What is owed on it; on a return the value that went back. */
  baseAmount?: number;
  /** Everything that settled it so far; on a return what was refunded in cash. */
  paidAmount?: number;
  /** Own: the same. */
  paidAmountDisplayTotal?: number;
  paymentStatus?: 'PAID' | 'PARTIAL' | 'UNPAID';
  discountType?: DiscountType;
  /** As typed: a percentage, or an own amount. */
  discountValue?: number | null;
  discountAmount?: number;
  /** Above 0 when more was charged than computed. */
  roundingAmount?: number;
  extraCosts?: PurchaseExtraCost[];
  /** Own. */
  extraCostsAmountDisplay?: number;
  writeOffs?: { amount: number; effectiveDate: string; note: string | null }[];
  returnedAmount?: number;
  /** The part of later returns that lowered what is owed on this purchase. */
  returnedDebtReduction?: number;
  returnIds?: number[];
  originalPurchaseId?: number | null;
  /** A return whose original is cancelled is what the cancellation wrote. */
  originalPurchaseStatus?: PurchaseStatus | null;
  revisionCount?: number;
  lastRevisedAt?: string | null;
  /** Above 0 the shop owes the supplier. */
  supplierBalanceBefore?: number | null;
  supplierBalanceAfter?: number | null;
  username?: string;
  items?: PurchaseLine[];
}

export interface PurchaseLine {
  id: number;
  /** Null for a line of free text. */
  productId: number | null;
  productName?: string | null;
  customName?: string | null;
  /** In packagings. */
  quantity: number;
  /** Per packaging, in the base currency. */
  costPerItem: number;
  /** The same with its share of discount and extra costs. */
  landedCostPerItem?: number | null;
  totalCost: number;
  packaging?: { id: number; name: string; barcode?: string | null; conversionFactor: number } | null;
  baseUnit?: string | null;
  /** A calendar date. */
  expiryDate?: string | null;
}

/** Paid from the cash box: shipping, customs and the like. */
export interface PurchaseExtraCost {
  id: number;
  label: string;
  /** In the purchase's currency. */
  amount: number;
}
