import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Category, CategoryRequest } from '../../domain/records/category.ts';
import { ApiService } from '../core/http/api-service.ts';
import { type Attempt } from '../core/http/attempt.ts';

@Injectable({ providedIn: 'root' })
export class CategoryService {
  private readonly api = inject(ApiService);

  getAll(): Observable<Category[]> {
    return this.api.get('/categories');
  }

  create(request: CategoryRequest, attempt: Attempt): Observable<Category> {
    return this.api.record(attempt, '/categories', request);
  }

  update(id: number, request: CategoryRequest): Observable<Category> {
    return this.api.put(`/categories/${id}`, request);
  }

  delete(id: number): Observable<void> {
    return this.api.delete(`/categories/${id}`);
  }
}
