import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import {
  type ConsignmentLot,
  type ConsignmentLotRequest,
  type ConsignmentLotUpdate,
  type ConsignmentSettlementPreview,
  type ConsignmentSettlementRequest,
} from '../../domain/records/consignment.ts';
import { ApiService } from '../core/http/api-service.ts';
import { type Attempt } from '../core/http/attempt.ts';
import { queryOf } from '../core/http/query.ts';

@Injectable({ providedIn: 'root' })
export class ConsignmentService {
  private readonly api = inject(ApiService);

  getLots(supplierId: number | null): Observable<ConsignmentLot[]> {
    return this.api.get(`/consignment/lots${queryOf({ supplierId })}`);
  }

  createLot(request: ConsignmentLotRequest, attempt: Attempt): Observable<unknown> {
    return this.api.record(attempt, '/consignment/lots', request);
  }

  updateLot(id: number, update: ConsignmentLotUpdate): Observable<unknown> {
    return this.api.put(`/consignment/lots/${id}`, update);
  }

  previewSettlement(id: number): Observable<ConsignmentSettlementPreview> {
    return this.api.get(`/consignment/lots/${id}/settlement/preview`);
  }

  finalizeSettlement(
    id: number,
    request: ConsignmentSettlementRequest,
    attempt: Attempt,
  ): Observable<unknown> {
    return this.api.record(attempt, `/consignment/lots/${id}/settlement/finalize`, request);
  }
}
