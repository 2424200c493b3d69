import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import { type Client, type ClientRequest } from '../../../domain/records/party.ts';
import { ApiService } from '../../core/http/api-service.ts';

@Injectable({ providedIn: 'root' })
export class ClientService {
  private readonly api = inject(ApiService);

  searchClients(text: string): Observable<Client[]> {
    return this.api.get(`/clients/search?q=${encodeURIComponent(text)}`);
  }

  getClientById(id: number): Observable<Client> {
    return this.api.get(`/clients/${id}`);
  }

  createClient(request: ClientRequest): Observable<Client> {
    return this.api.post('/clients', request);
  }

  updateClient(id: number, request: ClientRequest): Observable<Client> {
    return this.api.put(`/clients/${id}`, request);
  }
}
