export { ReceiptTable } from '../payments/receipt-table.ts';
