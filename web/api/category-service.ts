import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Category, CategoryRequest } from '../../domain/records/category.ts';
import { ApiService, inList } from '../core/http/api-service.ts';
import { type Attempt } from '../core/http/attempt.ts';
import { type Edit } from '../core/http/edit.ts';

@Injectable({ providedIn: 'root' })
export class CategoryService {
  private readonly api = inject(ApiService);

  getAll(): Observable<Category[]> {
    return this.api.get('/categories');
  }

  create(request: CategoryRequest, attempt: Attempt): Observable<Category> {
    return this.api.record(attempt, '/categories', request);
  }

  update(id: number, edit: Edit<Category, CategoryRequest>, typed: CategoryRequest): Observable<Category> {
    return this.api.edit(`/categories/${id}`, edit, typed, inList<Category>('/categories', id));
  }

  delete(id: number): Observable<void> {
    return this.api.delete(`/categories/${id}`);
  }
}
