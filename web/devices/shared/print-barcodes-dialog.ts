export { type LabelPrintItem, PrintBarcodesDialog } from '../labels/print-barcodes-dialog.ts';
