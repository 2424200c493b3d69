import { isBarcode } from '../../domain/barcodes.ts';
import { latinDigits } from '../../domain/digits.ts';

const LONG = 8;

/**
 * The code in a field when Enter is pressed. `text` is what the field shows, `scanned` the code that a scanner has sent
 * if its last, fast keys came from one. Returns `scanned` if the text can't be a barcode, as with an Arabic keyboard
 * layout, or if a second scan stands behind the first.
 */
export function codeTyped(text: string, scanned: string): string {
  const typed = latinDigits(text);
  const isSecondScan = scanned.length >= LONG && typed.length - scanned.length >= LONG;
  return isBarcode(typed) && !isSecondScan ? typed : scanned;
}
