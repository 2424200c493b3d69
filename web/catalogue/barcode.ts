import { isBarcode } from '../../domain/barcodes.ts';
import { latinDigits } from '../../domain/digits.ts';

const LONG = 8;

/**
 * What a field holds after keys that came in one burst and would be `scanned` from a scanner. Those letters count where
 * the keyboard's language has made others of them, and a second scan takes the place of the first.
 */
export function codeTyped(text: string, scanned: string): string {
  const typed = latinDigits(text);
  const isSecondScan = scanned.length >= LONG && typed.length - scanned.length >= LONG;
  return isBarcode(typed) && !isSecondScan ? typed : scanned;
}
