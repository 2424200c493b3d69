import { movementTexts } from '../../money/shared/movement-texts.ts';
import { defineTexts } from '../../core/i18n/texts.ts';
import { ledgerTexts } from '../ledger/texts.ts';

export const paymentTexts = defineTexts({
  active: ['Active', 'فعّالة'],
  allPartners: movementTexts.allPartners,
  allClients: ['All Clients', 'كل الزبائن'],
  allSuppliers: ['All suppliers', 'كل الموردين'],
  businessDepositsTab: ['Business Deposits', 'إيداعات رأس المال'],
  cancelReasonLabel: ledgerTexts.cancelReasonLabel,
  cancelWholePaymentHint: [
    'Cancel this payment — every invoice it paid will reopen',
    'إلغاء هذه الدفعة — تُفتح من جديد كل فاتورة سددتها',
  ],
  cancelledStatus: ledgerTexts.cancelledStatus,
  failedToCancelPayment: ledgerTexts.failedToCancelPayment,
  failedToLoadDeposits: ['Failed to load deposits', 'تعذّر تحميل الإيداعات'],
  failedToLoadPayments: ['Failed to load payments', 'تعذّر تحميل الدفعات'],
  invoice: ledgerTexts.invoice,
  invoicesCovered: ledgerTexts.invoicesCovered,
  noBusinessDepositsInPeriod: ['No deposits recorded in this period.', 'لا إيداعات في هذه الفترة.'],
  noPaymentsFound: ['No payments found', 'لا توجد دفعات'],
  partner: movementTexts.partner,
  partyName: ['Client / Supplier', 'الزبون / المورد'],
  paymentIn: ['Received', 'مقبوضة'],
  paymentOut: ['Paid', 'مدفوعة'],
  paymentsPageTitle: ['Payments', 'الدفعات'],
  paymentsTab: ['Payments', 'الدفعات'],
  purchase: ledgerTexts.purchase,
  receiptNumber: ['Receipt #', 'رقم الإيصال'],
  searchByReceiptOrNotes: ['Search by receipt # or notes', 'البحث برقم الإيصال أو الملاحظات'],
  supplier: ledgerTexts.supplier,
  type: ['Type', 'النوع'],
  unlinkedPayment: ledgerTexts.unlinkedPayment,
});
