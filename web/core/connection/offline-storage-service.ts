import { Injectable } from '@angular/core';
import { addPendingSale, unsyncedSales } from './pending-sales.ts';

/** Keeps sales that were made while the backend didn't answer. */
@Injectable({ providedIn: 'root' })
export class OfflineStorageService {
  /** Queues a sale request and answers its id. Throws when the device can't store it. */
  savePendingSale(saleData: object): string {
    const now = new Date();
    const id = `sale_${now.getTime()}_${randomText(9)}`;
    addPendingSale({ id, saleData: { ...saleData }, createdAt: now.toISOString(), synced: false });
    return id;
  }

  getPendingCount(): number {
    return unsyncedSales().length;
  }
}

const randomText = (length: number): string =>
  Array.from(crypto.getRandomValues(new Uint8Array(length)), byte => (byte % 36).toString(36)).join('');
