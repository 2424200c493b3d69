import type { MicronPageSize } from '../../domain/label-pages.ts';
import { cupsPrinters } from './cups-printers.ts';
import { windowsPrinters } from './windows-printers.ts';

export interface PrintJob {
  pdf: Buffer;
  /** Names the job in the printer's queue. */
  title: string;
  /** The system's default printer without it. */
  printer?: string;
  /** Without it the printer's own setting decides. */
  page?: MicronPageSize;
}

/** The system's printers. */
export interface Printers {
  list(): Promise<string[]>;
  /** Resolves when the printer has taken the job; rejects with the reason why not. */
  print(job: PrintJob, signal: AbortSignal): Promise<void>;
}

export const systemPrinters: Printers = process.platform === 'win32' ? windowsPrinters : cupsPrinters;
