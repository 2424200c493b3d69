import { type Sale, type SalePaymentStatus } from '../../../domain/records/sale.ts';

/** The backend's word, but for what nobody was to pay: a return, and a sale on account that was cancelled before it was paid. */
export function paymentStatusOf({
  type,
  status,
  clientId,
  paidAmount = 0,
  paymentStatus = 'PAID',
}: Sale): SalePaymentStatus | 'NA' {
  const isDropped = status === 'CANCELLED' && !!clientId && paidAmount <= 0;
  return type === 'RETURN' || isDropped ? 'NA' : paymentStatus;
}
