import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import {
  type LookupProduct,
  type Product,
  type ProductKind,
  type ProductRecipeFilter,
  type ProductRequest,
  type ProductSortKey,
  type ProductStockFilter,
  type StockChangeFeed,
} from '../../../domain/records/product.ts';
import { ApiService, type PostOptions } from '../../core/http/api-service.ts';
import { type PageResult } from '../../core/http/page-result.ts';

export interface ProductFilter {
  search?: string;
  categoryId?: number;
  stockFilter?: ProductStockFilter;
  recipeFilter?: ProductRecipeFilter;
  kind?: ProductKind;
  sortBy?: ProductSortKey;
  sortOrder?: 'asc' | 'desc';
}

@Injectable({ providedIn: 'root' })
export class ProductService {
  private readonly api = inject(ApiService);

  getProducts(page: number, size: number, filter: ProductFilter = {}): Observable<PageResult<Product>> {
    const { sortBy = 'id', sortOrder = 'asc', ...wanted } = filter;
    const query = Object.entries({ page, size, ...wanted, sortBy, sortOrder })
      .filter(([, value]) => value !== undefined && value !== '')
      .map(([key, value]) => `${key}=${encodeURIComponent(value)}`);
    return this.api.get(`/products?${query.join('&')}`);
  }

  createProduct(request: ProductRequest, options?: PostOptions): Observable<Product> {
    return this.api.post('/products', request, options);
  }

  /** Everything that can be sold. */
  getProductsForLookup(): Observable<LookupProduct[]> {
    return this.api.get('/products/lookup');
  }

  /** What changed since an earlier answer's `serverTime`; without one only where to begin. */
  getStockChanges(since: number | null): Observable<StockChangeFeed> {
    return this.api.get(`/products/stock-changes${since === null ? '' : `?since=${since}`}`);
  }
}
