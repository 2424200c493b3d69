import { Injectable, inject } from '@angular/core';
import { type Observable, catchError, defer, filter, map, merge, of, race, tap, timeout, timer } from 'rxjs';
import { round6 } from '../../../domain/money.ts';
import { type MoneyBackPreview } from '../../../domain/records/money-back.ts';
import {
  type ReturnableItem,
  type Sale,
  type SaleCancelRequest,
  type SaleEditRequest,
  type SalePaymentStatus,
  type SaleRequest,
  type SaleReturnRequest,
} from '../../../domain/records/sale.ts';
import { ConnectionStatusService } from '../../core/connection/connection-status-service.ts';
import { ApiError } from '../../core/http/api-error.ts';
import { type Attempt } from '../../core/http/attempt.ts';
import { ApiService } from '../../core/http/api-service.ts';
import { type PageResult } from '../../core/http/page-result.ts';
import { queryOf } from '../../core/http/query.ts';
import { InvoiceSettingsService } from '../../printing/shared/invoice-settings-service.ts';
import { type Summary } from '../cart/summary.ts';
import { OfflineStorageService } from '../offline/offline-storage-service.ts';

/** How long a sale may be on its way before the backend is asked whether it is still there. */
const ASK_AFTER = 3000;

export interface SaleFilter {
  page?: number;
  size?: number;
  search?: string;
  /** Calendar dates, both included. */
  startDate?: string;
  endDate?: string;
  sortBy?: 'date' | 'amount';
  sortOrder?: 'asc' | 'desc';
  clientId?: number;
  paymentStatus?: SalePaymentStatus;
  /** Also the returns that undid cancelled sales. */
  includeCancelReversals?: true;
}

/** True for the stand-in that answers a sale which waits to be sent: only the backend's answer has lines. */
export const isQueued = (sale: Sale): boolean => !sale.items;

const WARN_WITHIN = 1000;

@Injectable({ providedIn: 'root' })
export class SaleService {
  private readonly api = inject(ApiService);
  private readonly connection = inject(ConnectionStatusService);
  private readonly offline = inject(OfflineStorageService);
  private readonly invoice = inject(InvoiceSettingsService);

  /**
   * Records a sale, or queues it while the backend is known not to answer. A sale that got no answer can be sent again
   * as the same attempt: it counts once, on either way.
   */
  createSale(request: SaleRequest, attempt: Attempt, { isPaidInFull = false } = {}): Observable<Sale> {
    // All that is due isn't the same amount any more once the sale itself has used the client's credit.
    const but = isPaidInFull ? ['saleDate', 'paidAmount'] : ['saleDate'];
    return attempt.send('/sales', request, (request, id) => this.send(request, id), but);
  }

  private send(request: SaleRequest, id: string): Observable<Sale> {
    return this.connection.getCurrentStatus().isOnline
      ? race(this.api.post<Sale>('/sales', request, { idempotencyKey: id }), this.silence())
      : defer(() => this.queue(request, id));
  }

  /** Fails as an unanswered call does once the backend gives no sign of life; a call itself can hang for minutes. */
  private silence(): Observable<never> {
    const question = timer(ASK_AFTER).pipe(tap(() => void this.connection.check()));
    return merge(question, this.connection.status$).pipe(
      filter(() => !this.connection.getCurrentStatus().isOnline),
      map(() => {
        throw new ApiError(0, null);
      }),
    );
  }

  private async queue(request: SaleRequest, id: string): Promise<Sale> {
    await this.offline.savePendingSale(request, id);
    return {
      id: Number(id.split('_')[1]),
      saleDate: new Date().toISOString(),
      totalAmount: this.calculateTotal(request),
      status: 'ACTIVE',
      type: 'SALE',
    };
  }

  /** In the base currency, before discount and rounding. */
  calculateTotal({ items }: SaleRequest): number {
    return items.reduce(
      (total, { unitPrice, quantity }) => total + (unitPrice > 0 ? unitPrice * quantity : 0),
      0,
    );
  }

  /** What a client still owes, without the goods. */
  getUnpaidForClient(clientId: number): Observable<Sale[]> {
    return this.api.get(`/sales/unpaid${queryOf({ clientId })}`);
  }

  getSales(filter: SaleFilter = {}): Observable<PageResult<Sale>> {
    return this.api.get(
      `/sales${queryOf({ page: 0, size: 10, sortBy: 'date', sortOrder: 'desc', ...filter })}`,
    );
  }

  getById(id: number): Observable<Sale> {
    return this.api.get(`/sales/${id}`);
  }

  /** The places of the lines that would be sold at a loss, for a till that knows no costs. No sale waits long for it. */
  findBelowCost(summary: Summary): Observable<number[]> {
    if (!this.connection.getCurrentStatus().isOnline) return of([]);
    const lines = summary.map(({ line, unitPrice }) => ({
      productId: line.productId,
      packagingId: line.packagingId,
      unitPrice,
    }));
    return this.api.post<number[]>('/sales/below-cost', lines).pipe(
      timeout(WARN_WITHIN),
      catchError(() => of([])),
    );
  }

  getReturnableItems(id: number): Observable<ReturnableItem[]> {
    return this.api.get(`/sales/${id}/returnable-items`);
  }

  cancelSale(id: number, request: SaleCancelRequest, attempt: Attempt): Observable<unknown> {
    return this.api.record(attempt, `/sales/${id}/cancel`, request);
  }

  previewReturn(id: number, request: SaleReturnRequest): Observable<MoneyBackPreview> {
    return this.api.post(`/sales/${id}/return/preview`, request);
  }

  returnItems(id: number, request: SaleReturnRequest, attempt: Attempt): Observable<unknown> {
    return this.api.record(attempt, `/sales/${id}/return`, request);
  }

  edit(id: number, request: SaleEditRequest, attempt: Attempt): Observable<unknown> {
    return this.api.recordChange(attempt, `/sales/${id}`, request);
  }

  /** The backend's own invoice, as a PDF. */
  getInvoiceBlob(id: number, language?: string): Observable<Blob> {
    const { phone1, phone2, address, taxNumber } = this.invoice.get();
    return this.api.getBlob(
      `/sales/${id}/invoice${queryOf({ language, phone1, phone2, address, taxNumber })}`,
    );
  }
}

/** What its client owes of a recorded sale, in its own currency: nobody owes what a sale without a client left open. */
export const owedOf = ({ clientId, totalAmount, paidAmountDisplayTotal = totalAmount }: Sale): number =>
  clientId ? round6(totalAmount - paidAmountDisplayTotal) : 0;
