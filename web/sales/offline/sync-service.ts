import { Injectable, inject, signal } from '@angular/core';
import { combineLatest, distinctUntilChanged, filter, firstValueFrom, map, timeout } from 'rxjs';
import { isoDate } from '../../../domain/business-day.ts';
import { ApiError } from '../../core/http/api-error.ts';
import { ApiService } from '../../core/http/api-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { NotificationService } from '../../core/notifications/notification-service.ts';
import { AuthService } from '../../core/session/auth-service.ts';
import { ConnectionStatusService } from '../../core/connection/connection-status-service.ts';
import { OfflineStorageService } from './offline-storage-service.ts';
import { type PendingSale, changePendingSale, rescueDamagedSales, unsyncedSales } from './pending-sales.ts';
import { offlineTexts } from './texts.ts';

const ANSWER_WITHIN = 60_000;

/**
 * Sends queued sales once the backend answers and someone is signed in. A sale that the backend refuses stays in the
 * queue with the reason, for somebody to look at; it isn't sent again by itself.
 */
@Injectable({ providedIn: 'root' })
export class SyncService {
  private readonly api = inject(ApiService);
  private readonly connection = inject(ConnectionStatusService);
  private readonly storage = inject(OfflineStorageService);
  private readonly notifications = inject(NotificationService);
  private readonly t = injectTexts(offlineTexts);
  private readonly refused = signal(readRefused());
  private running = false;

  /** The queued sales that the backend refused, with its reason. */
  readonly refusedSales = this.refused.asReadonly();

  constructor() {
    if (rescueDamagedSales()) this.tell('pendingSalesDamaged');

    const isOnline$ = this.connection.status$.pipe(
      map(status => status.isOnline),
      distinctUntilChanged(),
    );
    // Signing in again counts, too: the session may have been over when the connection came back.
    combineLatest([isOnline$, inject(AuthService).currentUser$])
      .pipe(filter(([isOnline, user]) => isOnline && user !== null))
      .subscribe(() => void this.send(sale => !sale.refusal));
  }

  /** Sends everything that waits now, refused sales included. */
  sync(): Promise<void> {
    return this.send(() => true);
  }

  /** For a sale that can never be accepted: it counts nowhere, and isn't sent any more. */
  giveUp(id: string): void {
    changePendingSale(id, { synced: true });
    this.storage.recount();
    this.refused.set(readRefused());
  }

  private async send(isWanted: (sale: PendingSale) => boolean): Promise<void> {
    if (this.running) return;
    this.running = true;
    try {
      for (const sale of unsyncedSales().filter(isWanted)) {
        if (!(await this.replay(sale))) break;
        this.storage.recount();
      }
    } finally {
      this.running = false;
      this.refused.set(readRefused());
    }
  }

  /** False when there is no point in sending more now. */
  private async replay(sale: PendingSale): Promise<boolean> {
    const body = { ...sale.saleData, createdAt: localDateTime(sale.createdAt), soldBy: sale.soldBy };
    try {
      const answer = await firstValueFrom(
        this.api
          .post<{ id?: number } | null>('/sales', body, { idempotencyKey: sale.id })
          .pipe(timeout(ANSWER_WITHIN)),
      );
      changePendingSale(sale.id, { synced: true, serverSaleId: answer?.id, refusal: undefined });
      return true;
    } catch (error) {
      if (!(error instanceof ApiError) || !isRefusal(error)) return false;
      // What was sold in a shop whose data were deleted can't be sent again either.
      const synced = error.status === 410;
      changePendingSale(sale.id, { synced, refusal: { message: error.message, code: error.code } });
      this.tell('pendingSaleRefused', error.message);
      return true;
    }
  }

  private tell(key: keyof typeof offlineTexts, detail = ''): void {
    this.notifications.showToast(`${this.t(key)} ${detail}`.trim(), 'critical', 15_000);
  }
}

const readRefused = (): PendingSale[] => unsyncedSales().filter(sale => sale.refusal);

/** The backend has judged the sale itself; with these, it may still take it later, or from somebody who may sell. */
const isRefusal = ({ status }: ApiError): boolean =>
  status >= 400 && ![401, 403, 408, 425, 429, 502, 503, 504].includes(status);

/** The moment on the shop's own clock, without a zone. */
function localDateTime(iso: string): string {
  const time = new Date(iso);
  return `${isoDate(time)}T${time.toTimeString().slice(0, 8)}`;
}
