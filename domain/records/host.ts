import { type PageSize } from '../papers.ts';

/** What the screens and the desktop host tell each other. */

export type OpenFolderResult =
  { ok: true } | { ok: false; reason: 'invalid-path' | 'not-found' | 'not-a-directory' | 'open-failed' };

export type DocumentPageSize = PageSize;

export interface PreviewLabels {
  print: string;
  close: string;
}

/** With `thermalWidthMm` a receipt roll is shown, which prints on `deviceName`; else the pages of a PDF. */
export interface PrintPreviewRequest {
  pageSize?: DocumentPageSize;
  thermalWidthMm?: number;
  deviceName?: string;
  labels?: PreviewLabels;
}

/** "label" is a label printer, "roll" a receipt roll; both take one label per page. */
export type LabelOutput = 'label' | 'roll' | 'a4';

export interface LabelPrintRequest {
  output: LabelOutput;
  labelWidthMm: number;
  labelHeightMm: number;
  /** That of the usual roll when absent. */
  rollWidthMm?: number;
  /** Between die-cut labels. */
  gapMm?: number;
  deviceName?: string;
  preview?: boolean;
  labels?: PreviewLabels;
}

export interface ScaleConnectRequest {
  comPort: string;
  baudRate: number;
}

export interface ScaleReading {
  value: number;
  unit: 'kg' | 'g' | 'lb';
  stable: boolean;
}

/** "offline": no answer came, a later try may succeed. "failed": trying again doesn't help. */
export type UpdateErrorKind = 'offline' | 'failed';

export type UpdateStatus =
  | { state: 'available'; version: string; releaseNotes?: string }
  | { state: 'downloading'; percent: number }
  | { state: 'downloaded'; version: string }
  | { state: 'error'; message: string; reason: UpdateErrorKind; manual: boolean }
  | { state: 'up-to-date'; version?: string };
