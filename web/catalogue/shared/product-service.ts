import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import { type LookupProduct, type StockChangeFeed } from '../../../domain/records/product.ts';
import { ApiService } from '../../core/http/api-service.ts';

@Injectable({ providedIn: 'root' })
export class ProductService {
  private readonly api = inject(ApiService);

  /** Everything that can be sold. */
  getProductsForLookup(): Observable<LookupProduct[]> {
    return this.api.get('/products/lookup');
  }

  /** What changed since an earlier answer's `serverTime`; without one only where to begin. */
  getStockChanges(since: number | null): Observable<StockChangeFeed> {
    return this.api.get(`/products/stock-changes${since === null ? '' : `?since=${since}`}`);
  }
}
