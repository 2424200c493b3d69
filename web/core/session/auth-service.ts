import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { type Observable, firstValueFrom, tap } from 'rxjs';
import { keepOpenWork } from '../frame/open-work.ts';
import { ApiError } from '../http/api-error.ts';
import { ApiService } from '../http/api-service.ts';
import { LiveValue } from '../live-value.ts';
import { type AuthUser, clearSession, sessionToken, storeSession, storedUser } from './session.ts';

interface SignedIn {
  token: string;
  user: AuthUser;
}

export interface SignOut {
  /** The key of the text that the sign-in screen shows. */
  reason?: string;
  /** Where to go on after the next sign-in. */
  returnUrl?: string;
}

@Injectable({ providedIn: 'root' })
export class AuthService {
  private readonly api = inject(ApiService);
  private readonly router = inject(Router);
  private readonly user = new LiveValue<AuthUser | null>(storedUser());

  readonly currentUser$ = this.user.changes;

  /** Views that read it follow the user. */
  get currentUserValue(): AuthUser | null {
    return this.user.value;
  }

  hasRole(role: string): boolean {
    return this.user.value?.role === role;
  }

  login(username: string, password: string): Observable<SignedIn> {
    return this.api
      .post<SignedIn>('/auth/login', { username, password })
      .pipe(tap(session => this.enter(session)));
  }

  /** Renews the stored session with the rights of today. Without an answer the session stays as it is. */
  async refresh(): Promise<void> {
    const token = sessionToken();
    if (!token) return;
    try {
      const session = await firstValueFrom(this.api.post<SignedIn>('/auth/refresh', {}));
      if (sessionToken() === token) this.enter(session);
    } catch (error) {
      if (!(error instanceof ApiError) || error.status !== 401 || sessionToken() !== token) return;
      // After a slow answer a screen is open already.
      if (this.router.navigated) this.logout({ reason: 'sessionExpired', returnUrl: this.router.url });
      else this.leave();
    }
  }

  changeOwnPassword(currentPassword: string, newPassword: string): Observable<unknown> {
    return this.api.post('/auth/change-password', { currentPassword, newPassword });
  }

  logout({ reason, returnUrl }: SignOut = {}): void {
    keepOpenWork();
    this.leave();
    void this.router.navigate(['/login'], { queryParams: { reason, returnUrl } });
  }

  private enter({ token, user }: SignedIn): void {
    storeSession(token, user);
    this.user.set(user);
  }

  private leave(): void {
    clearSession();
    this.user.set(null);
  }
}
