import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import {
  type ConsignmentLot,
  type ConsignmentLotRequest,
  type ConsignmentLotUpdate,
  type ConsignmentSettlementPreview,
  type ConsignmentSettlementRequest,
} from '../../domain/records/consignment.ts';
import { ApiService, inList } from '../core/http/api-service.ts';
import { type Attempt } from '../core/http/attempt.ts';
import { type Edit } from '../core/http/edit.ts';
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

  updateLot(
    id: number,
    edit: Edit<ConsignmentLot, ConsignmentLotUpdate>,
    typed: ConsignmentLotUpdate,
  ): Observable<unknown> {
    return this.api.edit(
      `/consignment/lots/${id}`,
      edit,
      typed,
      inList<ConsignmentLot>('/consignment/lots', id),
    );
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
