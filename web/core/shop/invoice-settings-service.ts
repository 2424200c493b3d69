import { Injectable } from '@angular/core';
import { localStore } from '../local-store.ts';

/** The contact lines that this device prints on documents. */
export interface InvoiceSettings {
  phone1: string;
  phone2: string;
  address: string;
  taxNumber: string;
}

const STORE_KEY = 'sarvo_invoice_settings';
const MIGRATED_KEY = 'sarvo_invoice_settings_migrated';

const isSettings = (value: unknown): value is InvoiceSettings =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

@Injectable({ providedIn: 'root' })
export class InvoiceSettingsService {
  get(): InvoiceSettings {
    return localStore.read(STORE_KEY, isSettings) ?? { phone1: '', phone2: '', address: '', taxNumber: '' };
  }

  save(settings: InvoiceSettings): void {
    localStore.write(STORE_KEY, settings);
  }

  /** Whether the backend's store information has taken the place of what was typed on this device. */
  isMigratedToBackend(): boolean {
    return localStore.text(MIGRATED_KEY) === '1';
  }

  markMigratedToBackend(): void {
    localStore.write(MIGRATED_KEY, '1');
  }
}
