import { Location } from '@angular/common';
import { HttpErrorResponse, type HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { tap } from 'rxjs';
import { clientMode, currentTerminalName, deviceId, platformKind } from '../environment/environment.ts';
import { AuthService } from '../session/auth-service.ts';

const SAME_EXPIRY_WITHIN = 250;
let lastExpiry = -Infinity;

/** A 401 to a call that carried a token means that the session is over. */
export const sessionExpiryInterceptor: HttpInterceptorFn = (request, next) => {
  const auth = inject(AuthService);
  const location = inject(Location);
  const endsSession = (error: unknown): boolean =>
    error instanceof HttpErrorResponse &&
    error.status === 401 &&
    request.headers.has('Authorization') &&
    !request.url.includes('/api/auth/') &&
    !location.path().startsWith('/login');

  return next(request).pipe(
    tap({
      error: error => {
        if (!endsSession(error) || performance.now() - lastExpiry < SAME_EXPIRY_WITHIN) return;
        lastExpiry = performance.now();
        auth.logout({ reason: 'sessionExpired', returnUrl: location.path() });
      },
    }),
  );
};

/** Tells the backend which till a request comes from. */
export const terminalHeadersInterceptor: HttpInterceptorFn = (request, next) => {
  const name = currentTerminalName();
  if (clientMode() !== 'pos' || !name) return next(request);
  // Headers carry no Arabic letters.
  const isPlain = /^[\x20-\x7e]+$/.test(name);
  return next(
    request.clone({
      setHeaders: {
        'X-Sarvo-Terminal': isPlain ? name : encodeURIComponent(name),
        ...(!isPlain && { 'X-Sarvo-Terminal-Encoding': 'uri' }),
        'X-Sarvo-Terminal-Kind': platformKind() === 'android' ? 'mobile' : 'pc',
        'X-Sarvo-Device-Id': deviceId(),
      },
    }),
  );
};
