import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import { ApiService } from '../../core/http/api-service.ts';

@Injectable({ providedIn: 'root' })
export class PaymentService {
  private readonly api = inject(ApiService);

  /** What a client has paid ahead and no sale has used yet, in the base currency. */
  getAvailableCreditForClient(clientId: number): Observable<number> {
    return this.api.get(`/payments/client/${clientId}/available-credit`);
  }
}
