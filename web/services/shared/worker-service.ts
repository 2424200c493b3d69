import { Injectable, inject } from '@angular/core';
import { type Observable, catchError, of, shareReplay } from 'rxjs';
import { type WorkerChoice } from '../../../domain/records/worker.ts';
import { ApiService } from '../../core/http/api-service.ts';

@Injectable({ providedIn: 'root' })
export class WorkerService {
  private readonly api = inject(ApiService);
  private choices?: Observable<WorkerChoice[]>;

  /** Who can be credited with a sale: asked once, and nobody when that fails. */
  picker(): Observable<WorkerChoice[]> {
    this.choices ??= this.api.get<WorkerChoice[]>('/workers/picker').pipe(
      catchError(() => {
        this.refreshPicker();
        return of([]);
      }),
      shareReplay(1),
    );
    return this.choices;
  }

  /** The next `picker` asks again. */
  refreshPicker(): void {
    this.choices = undefined;
  }
}
