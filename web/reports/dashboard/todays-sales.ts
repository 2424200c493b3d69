import { type Sale, type SalePaymentStatus } from '../../../domain/records/sale.ts';
import { type TextKey } from '../../core/i18n/core-texts.ts';
import { type dashboardTexts } from './texts.ts';

export interface SaleLabel {
  text: TextKey<typeof dashboardTexts>;
  kind: 'success' | 'warning' | 'danger' | 'info';
}

export function saleLabel({ status, type }: { status: string; type: string }): SaleLabel {
  if (status === 'CANCELLED') return { text: 'statusCancelled', kind: 'danger' };
  if (type === 'RETURN') return { text: 'typeReturn', kind: 'warning' };
  if (type === 'REFUND') return { text: 'typeRefund', kind: 'info' };
  return { text: 'typeSale', kind: 'success' };
}

const A_CENT = 0.01;

/** Nobody owes anything for a return, nor after a sale without a client. */
export function paymentStatusOf(sale: Sale): SalePaymentStatus | 'NA' {
  if (sale.type === 'RETURN') return 'NA';
  const paid = sale.paidAmount ?? 0;
  const total = sale.baseAmount ?? sale.totalAmount ?? 0;
  if (!sale.clientId || (paid > 0 && paid >= total - A_CENT)) return 'PAID';
  return sale.paymentStatus ?? (paid <= 0 ? 'UNPAID' : 'PARTIAL');
}
