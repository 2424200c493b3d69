export { LedgerPaymentDialog, type LedgerDialogResult } from '../ledger/ledger-payment-dialog.ts';
export { type LedgerLinkedDocument, linkedDocument } from '../ledger/documents.ts';
