import { type Observable, catchError, defer, finalize, retry, tap, throwError, timer } from 'rxjs';
import { contentOf } from '../../../domain/request-content.ts';
import { localStore } from '../local-store.ts';
import { ApiError, isUnanswered } from './api-error.ts';

/** A key that no other request has; it works on pages without https, too. */
export const newRequestKey = (): string =>
  Array.from(crypto.getRandomValues(new Uint32Array(4)), part => part.toString(36)).join('-');

interface Sent {
  key: string;
  /** Where it was sent. */
  to: string;
  request: object;
  /** When, in milliseconds; absent in what an earlier version stored. */
  at?: number;
  /** Its form is there again after a reload, as a cart is: it goes on with it, whatever has changed in it. */
  isLasting: boolean;
}

type Stored = Record<string, Sent>;

const isStored = (value: unknown): value is Stored => typeof value === 'object' && value !== null;
const readSent = (): Stored => localStore.read('sarvo_attempts', isStored) ?? {};

/** Sent by this page, with an answer still to come. */
const underway = new Set<string>();

/** Forms that nobody comes back to leave theirs behind. */
const MOST_STORED = 30;

function store(form: string, sent: Sent | null): void {
  const { [form]: former, ...others } = readSent();
  if (!sent && !former) return;
  const all = Object.entries(sent ? { ...others, [form]: sent } : others);
  localStore.write('sarvo_attempts', Object.fromEntries(all.slice(-MOST_STORED)));
}

interface Options {
  /** The form is known by its name alone, and survives a reload: a cart, a draft. */
  isLasting?: boolean;
  /** Its next key, where that has a form of its own or is kept with what is typed. */
  newKey?: () => string;
}

/**
 * What one opened form records. It counts once, however often it is sent, until an answer came; what the form records
 * after that is something else, also if it says just the same.
 *
 * What was sent is stored before it goes out. So the same, entered again in a form that was opened anew, is still that
 * one, as long as nobody was told what became of it (see `LostAnswers`).
 */
export class Attempt {
  private readonly form: string;
  private readonly isLasting: boolean;
  private readonly newKey: () => string;
  private sent: Sent | null = null;

  /** `form` names it on this device. */
  constructor(form: string, { isLasting = false, newKey = newRequestKey }: Options = {}) {
    this.form = form;
    this.isLasting = isLasting;
    this.newKey = newKey;
  }

  /** True after a lost answer: what is missing on the shelves may be what this very request took. */
  mayBeRecorded(): boolean {
    return !!this.sent || (this.isLasting && this.form in readSent());
  }

  /**
   * Sends `request`, or what was sent before if that says the same but for the names in `but`: its rate and its time are
   * those that may be recorded.
   */
  send<Request extends object, Answer>(
    to: string,
    request: Request,
    post: (request: Request, key: string) => Observable<Answer>,
    but: readonly string[] = [],
  ): Observable<Answer> {
    return defer(() => {
      const sent = this.next(to, request, but);
      this.sent = sent;
      store(this.form, sent);
      underway.add(sent.key);
      return post(sent.request as Request, sent.key).pipe(finalize(() => underway.delete(sent.key)));
    }).pipe(
      tap(() => this.forget()),
      catchError((error: unknown) => {
        // What the backend refuses it hasn't recorded before; without a session it hasn't looked.
        if (error instanceof ApiError && !isUnanswered(error) && error.status !== 401) this.forget();
        return throwError(() => error);
      }),
    );
  }

  /** What comes next is another one, such as the next customer's cart. */
  forget(): void {
    this.sent = null;
    store(this.form, null);
  }

  private next(to: string, request: object, but: readonly string[]): Sent {
    const { form, isLasting } = this;
    const stored = readSent()[form];
    const saysSame = (former: Sent) =>
      former.to === to && contentOf(former.request, but) === contentOf(request, but);
    const former = this.sent ?? (stored && (isLasting || saysSame(stored)) ? stored : null);
    if (former) return saysSame(former) ? former : { ...former, to, request };
    return { key: this.newKey(), to, request, at: Date.now(), isLasting };
  }
}

/** What was sent from forms that may be closed by now, and not answered. */
export const lostAttempts = {
  list: (): Sent[] =>
    Object.values(readSent()).filter(({ key, isLasting }) => !isLasting && !underway.has(key)),

  forget(key: string): void {
    const form = Object.entries(readSent()).find(([, sent]) => sent.key === key)?.[0];
    if (form) store(form, null);
  },
};

/**
 * For what its screen shows as soon as it is recorded, such as a tap on "+": sent again when no answer came, it counts
 * once. The next tap is another one, also after a failure.
 */
export function sendTwice<Answer>(post: (key: string) => Observable<Answer>): Observable<Answer> {
  const key = newRequestKey();
  return defer(() => post(key)).pipe(
    retry({
      count: 1,
      delay: (error: unknown) => (isUnanswered(error) ? timer(500) : throwError(() => error)),
    }),
  );
}
