import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type RoundingSettings } from '../../../domain/records/settings.ts';
import { ApiService } from '../http/api-service.ts';

/** How far the amount charged may differ from the total. Read once and kept until it is saved here. */
@Injectable({ providedIn: 'root' })
export class RoundingSettingsService {
  private readonly api = inject(ApiService);
  private kept: RoundingSettings | null = null;

  async get(): Promise<RoundingSettings> {
    this.kept ??= await firstValueFrom(this.api.get<RoundingSettings>('/rounding-settings'));
    return this.kept;
  }

  saveCaps(caps: RoundingSettings['caps']): Promise<RoundingSettings> {
    return this.save({ caps });
  }

  async save(settings: Partial<RoundingSettings>): Promise<RoundingSettings> {
    this.kept = await firstValueFrom(this.api.put<RoundingSettings>('/rounding-settings', settings));
    return this.kept;
  }
}
