import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import { type Supplier } from '../../../domain/records/party.ts';
import { ApiService } from '../../core/http/api-service.ts';

@Injectable({ providedIn: 'root' })
export class SupplierService {
  private readonly api = inject(ApiService);

  getById(id: number): Observable<Supplier> {
    return this.api.get(`/suppliers/${id}`);
  }
}
