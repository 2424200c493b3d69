import { Injectable } from '@angular/core';
import { localStore } from '../../core/local-store.ts';

/** The scale on a serial port of this device. */
export interface ScaleConnectionSettings {
  enabled: boolean;
  comPort: string;
  baudRate: number;
}

const STORE_KEY = 'sarvo_scale_connection_settings';

const isSettings = (value: unknown): value is Partial<ScaleConnectionSettings> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

@Injectable({ providedIn: 'root' })
export class ScaleConnectionSettingsService {
  get(): ScaleConnectionSettings {
    return { enabled: false, comPort: '', baudRate: 9600, ...localStore.read(STORE_KEY, isSettings) };
  }

  /** False when the device's store is full. */
  save(settings: ScaleConnectionSettings): boolean {
    return localStore.write(STORE_KEY, settings);
  }
}
