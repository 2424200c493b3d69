import { Injectable, inject } from '@angular/core';
import { ApiService } from '../http/api-service.ts';

/** Notes that something was used. Nobody waits for it and it never fails. */
@Injectable({ providedIn: 'root' })
export class UsageService {
  private readonly api = inject(ApiService);

  record(event: string, subject: string | null = null): void {
    this.api.post('/usage/event', { event, subject }).subscribe({ error: () => {} });
  }
}
