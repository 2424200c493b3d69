import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import {
  type ManufacturableProduct,
  type ManufacturingOrder,
  type ManufacturingOrderRequest,
} from '../../domain/records/manufacturing.ts';
import { ApiService } from '../core/http/api-service.ts';
import { type Attempt } from '../core/http/attempt.ts';

@Injectable({ providedIn: 'root' })
export class ManufacturingService {
  private readonly api = inject(ApiService);

  getRecentOrders(): Observable<ManufacturingOrder[]> {
    return this.api.get('/manufacturing');
  }

  getManufacturableProducts(): Observable<ManufacturableProduct[]> {
    return this.api.get('/manufacturing/products');
  }

  createOrder(request: ManufacturingOrderRequest, attempt: Attempt): Observable<unknown> {
    return this.api.record(attempt, '/manufacturing', request);
  }
}
