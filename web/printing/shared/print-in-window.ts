/** For what a screen prints by itself; the shop's documents have the `ReceiptPrintService`. */
export { printInWindow } from '../print-window.ts';
