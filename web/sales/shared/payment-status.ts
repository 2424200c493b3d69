import { type Sale, type SalePaymentStatus } from '../../../domain/records/sale.ts';

const A_CENT = 0.01;

/** Nobody owes anything for a return, nor after a sale without a client. */
export function paymentStatusOf(sale: Sale): SalePaymentStatus | 'NA' {
  if (sale.type === 'RETURN') return 'NA';
  const paid = sale.paidAmount ?? 0;
  const total = sale.baseAmount ?? sale.totalAmount ?? 0;
  if (!sale.clientId || (paid > 0 && paid >= total - A_CENT)) return 'PAID';
  return sale.paymentStatus ?? (paid <= 0 ? 'UNPAID' : 'PARTIAL');
}
