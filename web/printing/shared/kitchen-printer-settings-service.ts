import { Injectable } from '@angular/core';
import { localStore } from '../../core/local-store.ts';

interface KitchenPrinterSettings {
  /** The system printer that receipts and kitchen tickets go to first without a dialog; empty for none. */
  deviceName: string;
}

const STORE_KEY = 'sarvo_kitchen_printer_settings';

const isSettings = (value: unknown): value is Partial<KitchenPrinterSettings> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

@Injectable({ providedIn: 'root' })
export class KitchenPrinterSettingsService {
  get(): KitchenPrinterSettings {
    return { deviceName: '', ...localStore.read(STORE_KEY, isSettings) };
  }

  /** False when the device's store is full. */
  save(settings: KitchenPrinterSettings): boolean {
    return localStore.write(STORE_KEY, settings);
  }
}
