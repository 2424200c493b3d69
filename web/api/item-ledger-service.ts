import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import { type ItemLedger } from '../../domain/records/item-ledger.ts';
import { ApiService } from '../core/http/api-service.ts';

@Injectable({ providedIn: 'root' })
export class ItemLedgerService {
  private readonly api = inject(ApiService);

  /** Both days as 2026-12-28 and included. */
  getItemLedger(productId: number, startDate: string, endDate: string): Observable<ItemLedger> {
    return this.api.get(
      `/reports/item-ledger?productId=${productId}&startDate=${startDate}&endDate=${endDate}`,
    );
  }
}
