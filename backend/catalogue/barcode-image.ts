import JsBarcode from 'jsbarcode';
import { invalid } from '../core/refusal.ts';

/** Blank modules that a scanner needs beside the bars. */
const QUIET_ZONE = 10;

/** A text as Code 128, drawn sharp at any size. */
export function barcodeImage(content: string, width: number, height: number): string {
  const modules = code128(content);
  const bars = [...modules.matchAll(/1+/g)].map(
    ({ 0: bar, index }) => `M${QUIET_ZONE + index} 0h${bar.length}v1h-${bar.length}z`,
  );
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"
    viewBox="0 0 ${modules.length + 2 * QUIET_ZONE} 1" preserveAspectRatio="none" shape-rendering="crispEdges">
    <rect width="100%" height="100%" fill="#fff"/><path d="${bars.join('')}"/></svg>`;
}

function code128(content: string): string {
  const result: { encodings?: { data: string }[] } = {};
  try {
    JsBarcode(result, content, { format: 'CODE128' });
  } catch {
    throw invalid(['This text can’t be printed as a barcode.', 'لا يمكن طباعة هذا النص باركوداً.']);
  }
  return result.encodings!.map(({ data }) => data).join('');
}
