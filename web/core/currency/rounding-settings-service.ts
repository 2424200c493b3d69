import { Injectable, inject, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type RoundingSettings } from '../../../domain/records/settings.ts';
import { ApiService } from '../http/api-service.ts';

/** How far the amount charged may differ from the total. Read once and kept until it is saved here. */
@Injectable({ providedIn: 'root' })
export class RoundingSettingsService {
  private readonly api = inject(ApiService);
  private readonly kept = signal<RoundingSettings | null>(null);

  /** For views that follow what is saved elsewhere; null until it was read. */
  readonly settings = this.kept.asReadonly();

  async get(): Promise<RoundingSettings> {
    return (
      this.kept() ?? this.keep(await firstValueFrom(this.api.get<RoundingSettings>('/rounding-settings')))
    );
  }

  async saveCaps(caps: RoundingSettings['caps']): Promise<RoundingSettings> {
    return this.save({ caps: { ...(await this.get()).caps, ...caps } });
  }

  async save(settings: Partial<RoundingSettings>): Promise<RoundingSettings> {
    return this.keep(await firstValueFrom(this.api.put<RoundingSettings>('/rounding-settings', settings)));
  }

  private keep(settings: RoundingSettings): RoundingSettings {
    this.kept.set(settings);
    return settings;
  }
}
