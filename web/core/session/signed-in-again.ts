import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, skip } from 'rxjs';
import { AuthService } from './auth-service.ts';

/** For what was wrong because the session had ended, and is over with a new one. */
export function whenSignedInAgain(act: () => void): void {
  inject(AuthService).currentUser$.pipe(skip(1), filter(Boolean), takeUntilDestroyed()).subscribe(act);
}
