import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import type {
  AvailableToWithdrawBreakdown,
  CapitalTransactionRequest,
  Shareholder,
  ShareholderStatement,
  ShareholderTransaction,
  ShareholderTransactionEdit,
} from '../../../domain/records/shareholders.ts';
import { ApiService, type PostOptions } from '../../core/http/api-service.ts';

const PATH = '/accounting/shareholders';

/** The shop's owners and the money they move. */
@Injectable({ providedIn: 'root' })
export class ShareholderService {
  private readonly api = inject(ApiService);

  getAll(): Observable<Shareholder[]> {
    return this.api.get(PATH);
  }

  getOrCreateDefaultOwner(): Observable<Shareholder> {
    return this.api.post(`${PATH}/default-owner`, {});
  }

  getAvailableToWithdrawBreakdown(): Observable<AvailableToWithdrawBreakdown> {
    return this.api.get(`${PATH}/available-to-withdraw/breakdown`);
  }

  contribute(id: number, request: CapitalTransactionRequest, options?: PostOptions): Observable<unknown> {
    return this.api.post(`${PATH}/${id}/contributions`, request, options);
  }

  withdraw(id: number, request: CapitalTransactionRequest, options?: PostOptions): Observable<unknown> {
    return this.api.post(`${PATH}/${id}/withdrawals`, request, options);
  }

  /** One withdrawal for all active partners, shared by what they own. */
  withdrawSplit(request: CapitalTransactionRequest, options?: PostOptions): Observable<unknown> {
    return this.api.post(`${PATH}/withdrawals/split`, request, options);
  }

  cancelTransaction(shareholderId: number, transactionId: number, reason: string): Observable<unknown> {
    return this.api.post(`${PATH}/${shareholderId}/transactions/${transactionId}/cancel`, { reason });
  }

  editTransaction(
    shareholderId: number,
    transactionId: number,
    edit: ShareholderTransactionEdit,
  ): Observable<unknown> {
    return this.api.put(`${PATH}/${shareholderId}/transactions/${transactionId}`, edit);
  }

  getStatement(id: number, from: string, to: string): Observable<ShareholderStatement> {
    return this.api.get(`${PATH}/${id}/statement?from=${from}&to=${to}`);
  }

  /** Both days included; cash only. */
  getCashMovingTransactions(
    from: string,
    to: string,
    includeCancelled = false,
  ): Observable<ShareholderTransaction[]> {
    const cancelled = includeCancelled ? '&includeCancelled=true' : '';
    return this.api.get(`${PATH}/transactions?from=${from}&to=${to}${cancelled}`);
  }
}
