import { Injectable } from '@angular/core';
import { localStore } from '../../core/local-store.ts';
import { type ScaleSettings } from './scale-label.ts';

const STORE_KEY = 'sarvo_scale_settings';

const defaults: ScaleSettings = {
  enabled: false,
  prefixes: ['21', '22'],
  pluDigits: 5,
  valueDigits: 5,
  mode: 'weight',
  decimalPlaces: 3,
};

const isSettings = (value: unknown): value is Partial<ScaleSettings> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** How this device reads the labels of weighed items. */
@Injectable({ providedIn: 'root' })
export class ScaleSettingsService {
  get(): ScaleSettings {
    return { ...defaults, ...localStore.read(STORE_KEY, isSettings) };
  }

  /** False when the device's store is full. */
  save(settings: ScaleSettings): boolean {
    return localStore.write(STORE_KEY, settings);
  }
}
