import { type Sale, type SalePaymentStatus } from '../../../domain/records/sale.ts';

const A_CENT = 0.01;

/** Nobody owes anything for a return, after a sale without a client, or for one that was cancelled before it was paid. */
export function paymentStatusOf(sale: Sale): SalePaymentStatus | 'NA' {
  if (sale.type === 'RETURN') return 'NA';
  const paid = sale.paidAmount ?? 0;
  const total = sale.baseAmount ?? sale.totalAmount ?? 0;
  if (!sale.clientId || (paid > 0 && paid >= total - A_CENT)) return 'PAID';
  if (sale.status === 'CANCELLED' && paid <= 0) return 'NA';
  return sale.paymentStatus ?? (paid <= 0 ? 'UNPAID' : 'PARTIAL');
}
