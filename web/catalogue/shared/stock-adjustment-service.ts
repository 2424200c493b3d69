import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import {
  type OpeningStockCorrectionRequest,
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
}
