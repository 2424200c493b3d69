import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type ReceiptSettings } from '../../domain/records/settings.ts';
import { ApiService } from '../core/http/api-service.ts';

/** Receipt rolls; the other widths are A5 and A4 pages. */
export const isThermalWidth = (widthMm: number | undefined): boolean => widthMm === 58 || widthMm === 80;

/** On what the whole shop prints. */
@Injectable({ providedIn: 'root' })
export class ReceiptSettingsService {
  private readonly api = inject(ApiService);
  private known?: ReceiptSettings;

  async get(): Promise<ReceiptSettings> {
    return (this.known ??= await firstValueFrom(this.api.get<ReceiptSettings>('/receipt-settings')));
  }

  /** Without `logo` the logo stays as it is. */
  async save(settings: Partial<ReceiptSettings>): Promise<ReceiptSettings> {
    return (this.known = await firstValueFrom(this.api.put<ReceiptSettings>('/receipt-settings', settings)));
  }
}
