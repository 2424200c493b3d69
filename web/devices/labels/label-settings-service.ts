import { Injectable } from '@angular/core';
import { type RollWidth, USUAL_ROLL } from '../../../domain/papers.ts';
import { type LabelOutput } from '../../../domain/records/host.ts';
import { hostBridge } from '../../core/environment/host-bridge.ts';
import { localStore } from '../../core/local-store.ts';

/** What this device prints labels on. */
export interface LabelPrintSettings {
  output: LabelOutput;
  /** Empty for the system's default printer. */
  deviceName: string;
  rollWidthMm: RollWidth;
  /** Between die-cut labels. */
  gapMm: number;
}

const STORE_KEY = 'sarvo_label_print_settings';

const isSettings = (value: unknown): value is Partial<LabelPrintSettings> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

@Injectable({ providedIn: 'root' })
export class LabelSettingsService {
  get(): LabelPrintSettings {
    const stored = localStore.read(STORE_KEY, isSettings);
    return { output: 'label', deviceName: '', rollWidthMm: USUAL_ROLL.widthMm, gapMm: 0, ...stored };
  }

  save(settings: LabelPrintSettings): void {
    localStore.write(STORE_KEY, settings);
  }

  async listPrinters(): Promise<string[]> {
    try {
      return (await hostBridge()?.getPrinters?.()) ?? [];
    } catch {
      return [];
    }
  }
}
