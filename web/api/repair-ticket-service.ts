import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import {
  type RepairStats,
  type RepairStatus,
  type RepairTicket,
  type RepairTicketRequest,
} from '../../domain/records/repair-ticket.ts';
import { ApiService } from '../core/http/api-service.ts';
import { type Attempt } from '../core/http/attempt.ts';
import { type Edit } from '../core/http/edit.ts';
import { type PageResult } from '../core/http/page-result.ts';
import { queryOf } from '../core/http/query.ts';

export interface RepairTicketFilters {
  status?: RepairStatus | '';
  from?: string;
  to?: string;
  search?: string;
  overdue?: boolean;
}

@Injectable({ providedIn: 'root' })
export class RepairTicketService {
  private readonly api = inject(ApiService);

  list(
    { overdue, ...filters }: RepairTicketFilters = {},
    page = 0,
    size = 20,
  ): Observable<PageResult<RepairTicket>> {
    return this.api.get(`/repair-tickets${queryOf({ page, size, ...filters, overdue: overdue || '' })}`);
  }

  stats(): Observable<RepairStats> {
    return this.api.get('/repair-tickets/stats');
  }

  create(request: RepairTicketRequest, attempt: Attempt): Observable<RepairTicket> {
    return this.api.record(attempt, '/repair-tickets', request);
  }

  /** What the request leaves out is cleared. */
  update(
    id: number,
    edit: Edit<RepairTicket, RepairTicketRequest>,
    typed: RepairTicketRequest,
  ): Observable<RepairTicket> {
    return this.api.edit(`/repair-tickets/${id}`, edit, typed, {
      path: `/repair-tickets/${id}/receipt`,
      find: (ticket: RepairTicket) => ticket,
    });
  }

  setStatus(id: number, status: RepairStatus): Observable<RepairTicket> {
    return this.api.set(`/repair-tickets/${id}/status`, 'status', status);
  }

  remove(id: number): Observable<void> {
    return this.api.delete(`/repair-tickets/${id}`);
  }

  receipt(id: number): Observable<RepairTicket> {
    return this.api.get(`/repair-tickets/${id}/receipt`);
  }
}
