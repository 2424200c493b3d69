/** For what a screen prints by itself; the shop's documents have the `ReceiptPrintService`. */
export { PrintWindow } from '../print-window.ts';
