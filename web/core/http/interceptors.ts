import { HttpErrorResponse, type HttpInterceptorFn, HttpResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { tap } from 'rxjs';
import { clientMode, currentTerminalName, deviceId, platformKind } from '../environment/environment.ts';
import { AuthService } from '../session/auth-service.ts';
import { sessionToken } from '../session/session.ts';
import { ServerMark } from './server-mark.ts';

/** Something between doesn't know what became of the request, so its answer counts as none. */
export const foreignAnswerInterceptor: HttpInterceptorFn = (request, next) => {
  const mark = inject(ServerMark);
  const check = ({ headers }: HttpResponse<unknown> | HttpErrorResponse) => {
    if (!mark.isOwn(headers)) throw new HttpErrorResponse({ url: request.url });
  };
  return next(request).pipe(
    tap({
      next: event => event instanceof HttpResponse && check(event),
      error: failure => failure instanceof HttpErrorResponse && check(failure),
    }),
  );
};

/** A 401 to a call that carried the token means that the session is over. */
export const sessionExpiryInterceptor: HttpInterceptorFn = (request, next) => {
  const auth = inject(AuthService);
  // An answer that comes late may speak of an earlier session.
  const endsSession = (error: unknown): boolean =>
    error instanceof HttpErrorResponse &&
    error.status === 401 &&
    request.headers.get('Authorization') === `Bearer ${sessionToken()}` &&
    !request.url.includes('/api/auth/');

  return next(request).pipe(tap({ error: error => endsSession(error) && auth.expire() }));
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
