import { type PageSize } from '../../domain/documents/page-styles.ts';
import { type ReceiptSettings } from '../../domain/records/settings.ts';
import { isThermalWidth } from '../api/receipt-settings-service.ts';
import { type RollWidth } from './documents/roll.ts';

/** What documents are laid out for. */
export type Paper = RollWidth | PageSize;

export const isPage = (paper: Paper): paper is PageSize => typeof paper === 'string';

/** Printers cover 72 mm of an 80 mm roll, which is also what an unknown width stands for. */
export function paperFor(widthMm: number | undefined): Paper {
  if (widthMm === 58) return 58;
  if (widthMm === 148) return 'A5';
  return widthMm === 210 ? 'A4' : 72;
}

/** Rolls print at once and pages are looked at first, unless the shop chose otherwise. */
export const printsWithoutPreview = (settings: ReceiptSettings | null): boolean =>
  !!settings && (settings.printWithoutPreview ?? isThermalWidth(settings.widthMm));
