import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import {
  type Purchase,
  type PurchaseEditRequest,
  type PurchaseRequest,
  type PurchaseReturnRequest,
  type ReturnablePurchaseItem,
} from '../../../domain/records/purchase.ts';
import { ApiService, type PostOptions } from '../../core/http/api-service.ts';
import { type PageResult } from '../../core/http/page-result.ts';
import { queryOf } from '../../core/http/query.ts';

/** The way to the purchases. What goes wrong reaches the caller as it is; nothing is repeated or queued. */
@Injectable({ providedIn: 'root' })
export class PurchaseService {
  private readonly api = inject(ApiService);

  /** Calendar dates, both included. The reversals of cancelled purchases only come when asked for. */
  getAll(
    page = 0,
    size = 20,
    supplierId?: number | null,
    startDate?: string | null,
    endDate?: string | null,
    includeCancelReversals = false,
  ): Observable<PageResult<Purchase>> {
    const filter = {
      supplierId: supplierId || null,
      startDate,
      endDate,
      includeCancelReversals: includeCancelReversals || null,
    };
    return this.api.get(`/purchases${queryOf({ page, size, ...filter })}`);
  }

  getById(id: number): Observable<Purchase> {
    return this.api.get(`/purchases/${id}`);
  }

  /** Those that the shop still owes money on, the oldest first. */
  getUnpaidForSupplier(supplierId: number): Observable<Purchase[]> {
    return this.api.get(`/purchases/unpaid${queryOf({ supplierId })}`);
  }

  /** What all purchases come to, in the display currency at the rate given. */
  getTotalAmount(
    supplierId?: number | null,
    displayCurrency?: string | null,
    todaysRate?: number | null,
  ): Observable<number> {
    const query = { supplierId: supplierId || null, displayCurrency, todaysRate };
    return this.api.get(`/purchases/total-amount${queryOf(query)}`);
  }

  /** With an `idempotencyKey` a repeated request records the purchase only once. */
  create(request: PurchaseRequest, options?: PostOptions): Observable<Purchase> {
    return this.api.record('/purchases', request, options);
  }

  edit(id: number, request: PurchaseEditRequest, options?: PostOptions): Observable<unknown> {
    return this.api.put(`/purchases/${id}`, request, options);
  }

  cancel(id: number, backdateToOriginal?: boolean): Observable<unknown> {
    return this.api.post(`/purchases/${id}/cancel`, backdateToOriginal ? { backdateToOriginal } : {});
  }

  getReturnableItems(id: number): Observable<ReturnablePurchaseItem[]> {
    return this.api.get(`/purchases/${id}/returnable-items`);
  }

  /** With an `idempotencyKey` a repeated request sends the goods back only once. */
  returnItems(id: number, request: PurchaseReturnRequest, options?: PostOptions): Observable<unknown> {
    return this.api.post(`/purchases/${id}/return`, request, options);
  }
}
