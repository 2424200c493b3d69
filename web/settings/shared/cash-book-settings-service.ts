import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import { type CashBookSettings } from '../../../domain/records/settings.ts';
import { ApiService } from '../../core/http/api-service.ts';

/** When the shop's business day begins and ends. */
@Injectable({ providedIn: 'root' })
export class CashBookSettingsService {
  private readonly api = inject(ApiService);

  get(): Observable<CashBookSettings> {
    return this.api.get('/cash-book-settings');
  }

  save(settings: CashBookSettings): Observable<CashBookSettings> {
    return this.api.put('/cash-book-settings', settings);
  }
}
