import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import {
  type Quotation,
  type QuotationRequest,
  type QuotationStatus,
} from '../../domain/records/quotation.ts';
import { ApiService } from '../core/http/api-service.ts';
import { type Attempt } from '../core/http/attempt.ts';
import { type PageResult } from '../core/http/page-result.ts';
import { queryOf } from '../core/http/query.ts';

/** Price offers. They move neither goods nor money. */
@Injectable({ providedIn: 'root' })
export class QuotationService {
  private readonly api = inject(ApiService);

  getAll(page = 0, size = 20, status?: QuotationStatus, search?: string): Observable<PageResult<Quotation>> {
    return this.api.get(`/quotations${queryOf({ page, size, status, search })}`);
  }

  /** With its lines. */
  getById(id: number): Observable<Quotation> {
    return this.api.get(`/quotations/${id}`);
  }

  create(request: QuotationRequest, attempt: Attempt): Observable<Quotation> {
    return this.api.record(attempt, '/quotations', request);
  }

  updateStatus(id: number, status: QuotationStatus): Observable<Quotation> {
    return this.api.set(`/quotations/${id}/status`, 'status', status);
  }

  delete(id: number): Observable<unknown> {
    return this.api.delete(`/quotations/${id}`);
  }
}
