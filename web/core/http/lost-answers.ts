import { Injectable, inject } from '@angular/core';
import { combineLatest, exhaustMap, filter, firstValueFrom, from } from 'rxjs';
import { dayText } from '../../../domain/day-text.ts';
import { ConnectionStatusService } from '../connection/connection-status-service.ts';
import { TranslationService } from '../i18n/translation-service.ts';
import { NotificationService } from '../notifications/notification-service.ts';
import { OverlayStack } from '../overlay/overlay-stack.ts';
import { AuthService } from '../session/auth-service.ts';
import { ApiService } from './api-service.ts';
import { lostAttempts } from './attempt.ts';

const SHOWN_FOR = 12_000;

/**
 * Tells what became of requests whose answers got lost, as soon as the backend answers again. Whoever enters the same
 * after that means another one.
 */
@Injectable({ providedIn: 'root' })
export class LostAnswers {
  private readonly api = inject(ApiService);
  private readonly notifications = inject(NotificationService);
  private readonly translation = inject(TranslationService);

  constructor() {
    const overlays = inject(OverlayStack);
    this.api.repeated.subscribe(at => this.tell(at));
    combineLatest([inject(ConnectionStatusService).status$, inject(AuthService).currentUser$])
      .pipe(
        // An open form says itself that it may be sent again.
        filter(
          ([{ isOnline }, user]) => isOnline && !!user && !overlays.isOpen() && !!lostAttempts.keys().length,
        ),
        exhaustMap(() => from(this.settle())),
      )
      .subscribe();
  }

  private async settle(): Promise<void> {
    for (const key of lostAttempts.keys()) {
      const answer = this.api.get<{ recordedAt: string | null }>(`/requests/${key}`);
      const recordedAt = await firstValueFrom(answer).then(
        ({ recordedAt }) => recordedAt,
        () => null,
      );
      if (!recordedAt) continue;
      lostAttempts.forget(key);
      this.tell(recordedAt);
    }
  }

  private tell(recordedAt: string): void {
    const time = dayText(recordedAt, 'dayTime');
    this.notifications.showToast(this.translation.instant('alreadyRecorded', { time }), 'info', SHOWN_FOR);
  }
}
