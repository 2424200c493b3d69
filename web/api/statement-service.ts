import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import { type PartyKind } from '../../domain/records/party.ts';
import { type AccountStatement } from '../../domain/records/statement.ts';
import { ApiService } from '../core/http/api-service.ts';
import { type Days, daysOf } from '../core/ui/period.ts';

interface StatementOptions {
  /** Invoices that were cancelled, too. */
  includeCancelled?: boolean;
  /** All goods of each document rather than the first few. */
  fullItems?: boolean;
}

@Injectable({ providedIn: 'root' })
export class StatementService {
  private readonly api = inject(ApiService);

  /** Both days of the period are included. */
  get(
    kind: PartyKind,
    id: number,
    { from, to }: Days,
    { includeCancelled = false, fullItems = false }: StatementOptions = {},
  ): Observable<AccountStatement> {
    const party = kind === 'CLIENT' ? 'client' : 'supplier';
    return this.api.get(
      `/reports/${party}-statement/detailed?${party}Id=${id}&startDate=${from}&endDate=${to}` +
        `&includeCancelled=${includeCancelled}&fullItems=${fullItems}`,
    );
  }

  getOfAllTime(kind: PartyKind, id: number): Observable<AccountStatement> {
    return this.get(kind, id, daysOf('allTime'));
  }
}
