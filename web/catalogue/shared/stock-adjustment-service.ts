import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import {
  type OpeningStockCorrectionRequest,
  type OwnerGoodsWithdrawalRequest,
  type StockAdjustment,
  type StockAdjustmentRequest,
} from '../../../domain/records/stock.ts';
import { ApiService, type PostOptions } from '../../core/http/api-service.ts';

@Injectable({ providedIn: 'root' })
export class StockAdjustmentService {
  private readonly api = inject(ApiService);

  createAdjustment(request: StockAdjustmentRequest, options?: PostOptions): Observable<unknown> {
    return this.api.post('/stock-adjustments', request, options);
  }

  createOpeningStockCorrection(request: OpeningStockCorrectionRequest): Observable<unknown> {
    return this.api.post('/stock-adjustments/opening-stock-correction', request);
  }

  /** Every movement of a product. */
  getHistory(productId: number): Observable<StockAdjustment[]> {
    return this.api.get(`/stock-adjustments?productId=${productId}`);
  }

  /** All movements from one day to another, both included. */
  getRange(start: string, end: string): Observable<StockAdjustment[]> {
    const period = `start=${encodeURIComponent(start)}&end=${encodeURIComponent(end)}`;
    return this.api.get(`/stock-adjustments/range?${period}`);
  }

  /** Goods that an owner takes home, off the owner's capital. */
  createOwnerWithdrawal(request: OwnerGoodsWithdrawalRequest, options?: PostOptions): Observable<unknown> {
    return this.api.post('/stock-adjustments/owner-withdrawal', request, options);
  }

  /** What owners took and what was put back, from one day to another. */
  getOwnerWithdrawals(from?: string, to?: string): Observable<StockAdjustment[]> {
    const period = new URLSearchParams({ ...(from && { from }), ...(to && { to }) }).toString();
    return this.api.get(`/stock-adjustments/owner-withdrawals${period && `?${period}`}`);
  }

  undoOwnerWithdrawal(id: number): Observable<unknown> {
    return this.api.post(`/stock-adjustments/${id}/undo-owner-withdrawal`, {});
  }
}
