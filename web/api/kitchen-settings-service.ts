import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type KitchenSettings } from '../../domain/records/settings.ts';
import { ApiService } from '../core/http/api-service.ts';
import { type Edit } from '../core/http/edit.ts';

/** Whether the shop sends tickets to a kitchen at all. Read once and kept until it is saved here. */
@Injectable({ providedIn: 'root' })
export class KitchenSettingsService {
  private readonly api = inject(ApiService);
  private kept: KitchenSettings | null = null;

  async get(): Promise<KitchenSettings> {
    return (this.kept ??= await firstValueFrom(this.api.get<KitchenSettings>('/kitchen-settings')));
  }

  async save(edit: Edit<KitchenSettings, KitchenSettings>, typed: KitchenSettings): Promise<KitchenSettings> {
    return (this.kept = await firstValueFrom(
      this.api.edit<KitchenSettings, KitchenSettings>('/kitchen-settings', edit, typed),
    ));
  }
}
