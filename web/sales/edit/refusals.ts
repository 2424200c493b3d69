import { inject } from '@angular/core';
import { type SaleEditIssue, type SaleEditIssueCode } from '../../../domain/records/sale.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { ApiError, errorText } from '../../core/http/api-error.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { editSaleTexts } from './texts.ts';

const reasons = {
  SALE_ALREADY_CANCELLED: 'saleEditErrorAlreadyCancelled',
  CANNOT_EDIT_RETURN: 'saleEditErrorCannotEditReturn',
  HAS_LINKED_RETURN: 'saleEditErrorHasLinkedReturn',
  CANNOT_REMOVE_ALL_ITEMS: 'saleEditErrorCannotRemoveAllItems',
  OVERPAID_REDUCTION_NO_CLIENT: 'saleEditErrorOverpaidReductionNoClient',
} as const;

const issues: Record<SaleEditIssueCode, keyof typeof editSaleTexts> = {
  CONSIGNMENT_LINE_LOCKED: 'saleEditIssueConsignmentLocked',
  BOM_LINE_LOCKED: 'saleEditIssueBomLocked',
  INSUFFICIENT_STOCK: 'saleEditIssueInsufficientStock',
};

/** Says why an edit was refused, and which of its lines are to blame. */
export function injectEditRefusals() {
  const t = injectTexts(editSaleTexts);
  const currency = inject(CurrencyService);
  return {
    explain(error: unknown): string {
      const { code, body } = error instanceof ApiError ? error : { code: undefined, body: {} };
      if (issuesOf(error).length) return t('saleEditRejectedTitle');
      if (code === 'LINKED_PAYMENT_BLOCK') {
        const amount = currency.formatBase(Number(body['amount']) || 0);
        return t('saleEditErrorLinkedPayment', { amount });
      }
      if (code && code in reasons) return t(reasons[code as keyof typeof reasons]);
      return errorText(error, t('errorSavingSale'));
    },
    issue: ({ code, productName, message }: SaleEditIssue): string =>
      code in issues ? t(issues[code], { product: productName }) : message,
  };
}

export function issuesOf(error: unknown): SaleEditIssue[] {
  if (!(error instanceof ApiError) || error.code !== 'SALE_EDIT_REJECTED') return [];
  const { issues } = error.body;
  return Array.isArray(issues) ? issues : [];
}
