import { type AdjustmentType } from '../../../domain/records/party.ts';
import { type ledgerTexts } from './texts.ts';

/** What each kind of adjustment is called. */
export const adjustmentTypeTexts = {
  OPENING_BALANCE: 'adjustmentOpeningBalance',
  CREDIT_MEMO: 'adjustmentCreditMemo',
  DEBIT_MEMO: 'adjustmentDebitMemo',
  CORRECTION: 'adjustmentCorrection',
  FX_DIFFERENCE: 'adjustmentTypeFxDifference',
  SALE_CANCEL_CREDIT: 'adjustmentSaleCancelCredit',
  OVERPAYMENT_CREDIT: 'adjustmentOverpaymentCredit',
} as const satisfies Record<AdjustmentType, keyof typeof ledgerTexts>;
