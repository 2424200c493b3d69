import { type TextKey } from '../../core/i18n/core-texts.ts';
import { type dashboardTexts } from './texts.ts';

interface SaleLabel {
  text: TextKey<typeof dashboardTexts>;
  kind: 'success' | 'warning' | 'danger' | 'info';
}

export function saleLabel({ status, type }: { status: string; type: string }): SaleLabel {
  if (status === 'CANCELLED') return { text: 'statusCancelled', kind: 'danger' };
  if (type === 'RETURN') return { text: 'typeReturn', kind: 'warning' };
  if (type === 'REFUND') return { text: 'typeRefund', kind: 'info' };
  return { text: 'typeSale', kind: 'success' };
}
