import { USUAL_ROLL, paperOf } from './papers.ts';
import { type LabelOutput } from './records/host.ts';

/** In whole microns: printers refuse fractions. */
export interface MicronPageSize {
  width: number;
  height: number;
}

const A4_WIDTH_MM = 210;
const A4_HEIGHT_MM = 297;
/** Common printers reach no closer to the edge of a sheet. */
export const PAGE_MARGIN_MM = 5;
/** Between neighbouring labels of a sheet, for the scissors. */
export const LABEL_GUTTER_MM = 2;

export const toMicrons = (mm: number): number => Math.round(mm * 1000);

/** The print head may cover less than the paper. */
function printableRollWidthMm(rollWidthMm: number): number {
  const paper = paperOf(rollWidthMm);
  return paper?.kind === 'roll' ? paper.printableMm : rollWidthMm;
}

export interface LabelPage {
  output: LabelOutput;
  labelWidthMm: number;
  labelHeightMm: number;
  rollWidthMm?: number;
  gapMm?: number;
}

/** The paper of a label job: a sheet, or one page for each label. */
export function labelPageSize(label: LabelPage): MicronPageSize {
  const { output, labelWidthMm, labelHeightMm, rollWidthMm = USUAL_ROLL.widthMm, gapMm = 0 } = label;
  if (output === 'a4') return { width: toMicrons(A4_WIDTH_MM), height: toMicrons(A4_HEIGHT_MM) };
  const gap = Number.isFinite(gapMm) ? Math.max(0, gapMm) : 0;
  return {
    width: toMicrons(output === 'roll' ? printableRollWidthMm(rollWidthMm) : labelWidthMm),
    height: toMicrons(labelHeightMm + gap),
  };
}

interface A4Grid {
  cols: number;
  rows: number;
  perSheet: number;
  usableWidthMm: number;
  usableHeightMm: number;
}

interface LabelOnSheet {
  labelWidthMm: number;
  labelHeightMm: number;
  marginMm?: number;
  gutterMm?: number;
}

/** How many labels fit on a sheet; a larger one than the sheet still counts as one. */
export function computeA4Grid(label: LabelOnSheet): A4Grid {
  const { labelWidthMm, labelHeightMm, marginMm = PAGE_MARGIN_MM, gutterMm = LABEL_GUTTER_MM } = label;
  const usableWidthMm = A4_WIDTH_MM - 2 * marginMm;
  const usableHeightMm = A4_HEIGHT_MM - 2 * marginMm;
  const fitting = (usable: number, side: number) =>
    Math.max(1, Math.floor((usable + gutterMm) / (side + gutterMm)));
  const cols = fitting(usableWidthMm, labelWidthMm);
  const rows = fitting(usableHeightMm, labelHeightMm);
  return { cols, rows, perSheet: cols * rows, usableWidthMm, usableHeightMm };
}

export function sheetCount(totalLabels: number | undefined, perSheet: number | undefined): number {
  if (!totalLabels || totalLabels < 0) return 0;
  return perSheet && perSheet > 0 ? Math.ceil(totalLabels / perSheet) : totalLabels;
}
