import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import { type CashRefund } from '../../domain/records/party.ts';
import { ApiService } from '../core/http/api-service.ts';

/** Cash that moved when a client's or supplier's balance was erased. */
@Injectable({ providedIn: 'root' })
export class CashRefundService {
  private readonly api = inject(ApiService);

  /** Calendar dates, both included. */
  findInRange(from: string, to: string): Observable<CashRefund[]> {
    return this.api.get(`/balance-adjustments/cash-refunds?from=${from}&to=${to}`);
  }
}
