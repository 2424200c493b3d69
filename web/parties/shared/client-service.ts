import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import {
  type Client,
  type ClientRequest,
  type PartyAdjustment,
  type PartyAdjustmentRequest,
  type PartyBalanceTotals,
  type PartyImportResult,
} from '../../../domain/records/party.ts';
import { type Attempt } from '../../core/http/attempt.ts';
import { ApiService } from '../../core/http/api-service.ts';

@Injectable({ providedIn: 'root' })
export class ClientService {
  private readonly api = inject(ApiService);

  getAllClients(): Observable<Client[]> {
    return this.api.get('/clients');
  }

  /** What all of them owe together, in the base currency. */
  getReceivablesByCurrency(): Observable<PartyBalanceTotals> {
    return this.api.get('/clients/receivables-by-currency');
  }

  deleteClient(id: number): Observable<unknown> {
    return this.api.delete(`/clients/${id}`);
  }

  exportExcel(): Observable<Blob> {
    return this.api.getBlob('/clients/export-excel');
  }

  importExcel(file: File): Observable<PartyImportResult> {
    const form = new FormData();
    form.append('file', file);
    return this.api.postFormData('/clients/import-excel', form);
  }

  searchClients(text: string): Observable<Client[]> {
    return this.api.get(`/clients/search?q=${encodeURIComponent(text)}`);
  }

  getClientById(id: number): Observable<Client> {
    return this.api.get(`/clients/${id}`);
  }

  createClient(request: ClientRequest, attempt: Attempt): Observable<Client> {
    return this.api.record(attempt, '/clients', request);
  }

  updateClient(id: number, request: ClientRequest): Observable<Client> {
    return this.api.put(`/clients/${id}`, request);
  }

  getAdjustments(id: number): Observable<PartyAdjustment[]> {
    return this.api.get(`/clients/${id}/adjustments`);
  }

  createAdjustment(
    id: number,
    request: PartyAdjustmentRequest,
    attempt: Attempt,
  ): Observable<PartyAdjustment> {
    return this.api.record(attempt, `/clients/${id}/adjustments`, request);
  }
}
