import { HttpClient, HttpErrorResponse, HttpHeaders, type HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import {
  type Observable,
  catchError,
  defer,
  exhaustMap,
  filter,
  from,
  map,
  mergeMap,
  race,
  tap,
  throwError,
  timer,
} from 'rxjs';
import { ConnectionStatusService } from '../connection/connection-status-service.ts';
import { apiUrl } from '../environment/environment.ts';
import { TranslationService } from '../i18n/translation-service.ts';
import { sessionToken } from '../session/session.ts';
import { ApiError, isUnanswered } from './api-error.ts';
import { parseContentDispositionFilename } from './content-disposition.ts';
import { unanswered } from './request-key.ts';

export interface PostOptions {
  /** Sent again with the same key, a request has its effect only once. */
  idempotencyKey?: string;
}

export interface NamedBlob {
  blob: Blob;
  filename: string | null;
}

const ASK_AFTER = 10_000;
/** The backend may answer nothing else meanwhile. */
const TAKES_LONG = /^\/(admin\/database|backup)\//;
const UNDOES = /\/(cancel|undo-[^/]+)$/;
const JSON_TYPE = { 'Content-Type': 'application/json' };

/**
 * The way to the backend. A path is what follows /api. Each call answers once, or fails with an `ApiError`; nothing is
 * repeated, cached or queued.
 */
@Injectable({ providedIn: 'root' })
export class ApiService {
  private readonly http = inject(HttpClient);
  private readonly connection = inject(ConnectionStatusService);
  private readonly translation = inject(TranslationService);

  get<T>(path: string): Observable<T> {
    return this.call(() => this.http.get<T>(this.absoluteUrl(path), { headers: this.headers(JSON_TYPE) }));
  }

  post<T>(path: string, body: unknown, options?: PostOptions): Observable<T> {
    return this.change(path, () =>
      this.http.post<T>(this.absoluteUrl(path), body, { headers: this.changeHeaders(options) }),
    );
  }

  /**
   * Adds something that must count once: an expense, a client. Sent again because its answer got lost, from wherever it
   * is, it gets the first answer.
   */
  record<T>(path: string, body: unknown, options?: PostOptions): Observable<T> {
    return this.once(path, body, idempotencyKey => this.post<T>(path, body, { idempotencyKey }), options);
  }

  /** The same for a change that is refused once what it starts from has changed: one whose answer got lost did that itself. */
  recordChange<T>(path: string, body: unknown): Observable<T> {
    return this.once(path, body, idempotencyKey => this.put<T>(path, body, { idempotencyKey }));
  }

  put<T>(path: string, body: unknown, options?: PostOptions): Observable<T> {
    return this.change(path, () =>
      this.http.put<T>(this.absoluteUrl(path), body, { headers: this.changeHeaders(options) }),
    );
  }

  delete<T>(path: string): Observable<T> {
    return this.change(path, () =>
      this.http.delete<T>(this.absoluteUrl(path), { headers: this.headers(JSON_TYPE) }),
    ).pipe(tap(() => unanswered.clear()));
  }

  postFormData<T>(path: string, formData: FormData): Observable<T> {
    return this.call(() => this.http.post<T>(this.absoluteUrl(path), formData, { headers: this.headers() }));
  }

  getBlob(path: string): Observable<Blob> {
    return this.getBlobWithFilename(path).pipe(map(({ blob }) => blob));
  }

  getBlobWithFilename(path: string): Observable<NamedBlob> {
    return this.call(() =>
      this.http.get(this.absoluteUrl(path), {
        headers: this.headers(),
        responseType: 'blob',
        observe: 'response',
      }),
    ).pipe(map(toNamedBlob));
  }

  /** The full address of a backend path, for pictures and links. */
  absoluteUrl(path: string): string {
    return apiUrl(`/api${path}`);
  }

  private once<T>(
    path: string,
    body: unknown,
    send: (key: string) => Observable<T>,
    { idempotencyKey }: PostOptions = {},
  ): Observable<T> {
    return defer(() => send(unanswered.keyOf(path, body, idempotencyKey))).pipe(
      tap(() => unanswered.forget(path, body)),
      catchError((error: unknown) => {
        if (!isUnanswered(error)) unanswered.forget(path, body);
        else error = new ApiError(0, { message: this.translation.instant('maybeSaved') });
        return throwError(() => error);
      }),
    );
  }

  private changeHeaders({ idempotencyKey }: PostOptions = {}): HttpHeaders {
    return this.headers({ ...JSON_TYPE, ...(idempotencyKey && { 'Idempotency-Key': idempotencyKey }) });
  }

  private headers(more: Record<string, string> = {}): HttpHeaders {
    const token = sessionToken();
    return new HttpHeaders({
      'Accept-Language': this.translation.getCurrentLanguageValue(),
      ...(token && { Authorization: `Bearer ${token}` }),
      ...more,
    });
  }

  private change<T>(path: string, send: () => Observable<T>): Observable<T> {
    const answer = this.call(send).pipe(tap(() => UNDOES.test(path) && unanswered.clear()));
    return TAKES_LONG.test(path) ? answer : race(answer, this.silence());
  }

  /** Fails as an unanswered call does once the backend gives no sign of life; a call itself can hang for minutes. */
  private silence(): Observable<never> {
    return timer(ASK_AFTER, ASK_AFTER).pipe(
      exhaustMap(() => this.connection.check()),
      filter(() => !this.connection.getCurrentStatus().isOnline),
      map(() => {
        throw new ApiError(0, null);
      }),
    );
  }

  private call<T>(send: () => Observable<T>): Observable<T> {
    return defer(send).pipe(
      tap(() => this.connection.report(200)),
      catchError((failure: unknown) => from(toApiError(failure)).pipe(mergeMap(error => this.fail(error)))),
    );
  }

  private fail(error: ApiError): Observable<never> {
    this.connection.report(error.status);
    return throwError(() => error);
  }
}

const toNamedBlob = (answer: HttpResponse<Blob>): NamedBlob => ({
  blob: answer.body ?? new Blob(),
  filename: parseContentDispositionFilename(answer.headers.get('Content-Disposition')),
});

async function toApiError(failure: unknown): Promise<ApiError> {
  // Without an answer there are only the browser's words, which are for developers.
  if (!(failure instanceof HttpErrorResponse) || !failure.status) return new ApiError(0, null);
  const body: unknown = failure.error instanceof Blob ? await failure.error.text() : failure.error;
  return new ApiError(failure.status, typeof body === 'string' ? parsed(body) : body);
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}
