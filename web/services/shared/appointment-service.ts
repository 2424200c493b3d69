import { Injectable, inject, signal } from '@angular/core';
import { type Observable } from 'rxjs';
import { ApiService } from '../../core/http/api-service.ts';

/** A visit that goes to the till to be paid. */
export interface VisitHandOff {
  appointmentId: number;
  /** The client's. */
  name: string;
  clientId: number | null;
  workerId: number | null;
  /** Products; one that is listed twice is sold twice. */
  serviceIds: number[];
}

@Injectable({ providedIn: 'root' })
export class AppointmentService {
  private readonly api = inject(ApiService);
  /** Only in memory: a visit that was never paid is still on the appointments page. */
  private readonly visit = signal<VisitHandOff | null>(null);

  handOff(visit: VisitHandOff): void {
    this.visit.set(visit);
  }

  /** The visit that waits for the till; it stays until it is cleared. */
  peekVisit(): VisitHandOff | null {
    return this.visit();
  }

  clearVisit(): void {
    this.visit.set(null);
  }

  setStatus(
    id: number,
    status: string,
    workerId: number | null = null,
    saleId: number | null = null,
  ): Observable<unknown> {
    return this.api.post(`/appointments/${id}/status`, { status, workerId, saleId });
  }
}
