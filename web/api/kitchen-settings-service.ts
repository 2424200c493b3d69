import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type KitchenSettings } from '../../domain/records/settings.ts';
import { ApiService } from '../core/http/api-service.ts';

/** Whether the shop sends tickets to a kitchen at all. Read once and kept until it is saved here. */
@Injectable({ providedIn: 'root' })
export class KitchenSettingsService {
  private readonly api = inject(ApiService);
  private kept: KitchenSettings | null = null;

  async get(): Promise<KitchenSettings> {
    return (this.kept ??= await firstValueFrom(this.api.get<KitchenSettings>('/kitchen-settings')));
  }

  async save(settings: KitchenSettings): Promise<KitchenSettings> {
    return (this.kept = await firstValueFrom(this.api.put<KitchenSettings>('/kitchen-settings', settings)));
  }
}
