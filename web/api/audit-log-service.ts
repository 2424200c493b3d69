import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import { type AuditEntry } from '../../domain/records/audit.ts';
import { ApiService } from '../core/http/api-service.ts';
import { type PageResult } from '../core/http/page-result.ts';
import { queryOf } from '../core/http/query.ts';

@Injectable({ providedIn: 'root' })
export class AuditLogService {
  private readonly api = inject(ApiService);

  /** The changes of one record, the newest first. */
  getHistory(entityType: string, entityId: number, page = 0, size = 20): Observable<PageResult<AuditEntry>> {
    return this.api.get(`/audit-logs${queryOf({ entityType, entityId, page, size })}`);
  }
}
