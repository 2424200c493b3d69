import { type Observable, firstValueFrom } from 'rxjs';
import { type Sale } from '../../../domain/records/sale.ts';
import { newSaleId } from '../../core/connection/offline-storage-service.ts';
import { ApiError, isUnanswered } from '../../core/http/api-error.ts';
import { localStore } from '../../core/local-store.ts';

const STORE_KEY = 'sarvo_unanswered_sales';
/** Carts that were discarded leave theirs behind. */
const MOST_STORED = 20;

interface Attempt {
  id: string;
  request: object;
  /** The request but for its time of day and its shift, which another one may have followed. */
  content: string;
  isUnanswered: boolean;
}

/** All that is due isn't the same amount any more once the sale itself has used the client's credit. */
const contentOf = (request: object, isPaidInFull: boolean): string =>
  JSON.stringify(request, (key, value: unknown) => {
    if (key === 'shiftId') return undefined;
    if (key === 'paidAmount' && isPaidInFull) return 'all';
    return key === 'saleDate' && typeof value === 'string' ? value.slice(0, 10) : value;
  });

type Stored = [of: string, attempt: Attempt][];

const isStored = (value: unknown): value is Stored =>
  Array.isArray(value) && value.every(entry => Array.isArray(entry) && typeof entry[1]?.id === 'string');

const stored = (): Stored => localStore.read(STORE_KEY, isStored) ?? [];

/**
 * Sales on their way to the backend, by the cart or table they are made of. The same sale sent again keeps its id, so
 * that it counts once even if the first answer was lost, and also when a reload or another tab came in between.
 */
export class SaleAttempts {
  private readonly attempts = new Map<string, Attempt>();

  async send<Request extends object>(
    of: string,
    request: Request,
    post: (request: Request, id: string) => Observable<Sale>,
    { isPaidInFull = false } = {},
  ): Promise<Sale> {
    const attempt = this.attemptAt(of, request, contentOf(request, isPaidInFull));
    try {
      const sale = await firstValueFrom(post(attempt.request as Request, attempt.id));
      this.forget(of);
      return sale;
    } catch (error) {
      if (isUnanswered(error)) this.remember(of, attempt);
      // What the backend refuses it hasn't recorded before; without a session it hasn't looked.
      else if (error instanceof ApiError && error.status !== 401) this.forget(of);
      throw error;
    }
  }

  /** True after a lost answer: what is missing on the shelves may be what this very sale took. */
  mayBeRecorded(of: string): boolean {
    return !!this.last(of)?.isUnanswered;
  }

  /** The next customer may buy just the same. */
  forget(of: string): void {
    this.attempts.delete(of);
    const all = stored();
    const others = all.filter(([id]) => id !== of);
    if (others.length < all.length) localStore.write(STORE_KEY, others);
  }

  private remember(of: string, attempt: Attempt): void {
    attempt.isUnanswered = true;
    const others = stored().filter(([id]) => id !== of);
    localStore.write(STORE_KEY, [...others, [of, attempt]].slice(-MOST_STORED));
  }

  private last(of: string): Attempt | undefined {
    return this.attempts.get(of) ?? stored().find(([id]) => id === of)?.[1];
  }

  private attemptAt(of: string, request: object, content: string): Attempt {
    const last = this.last(of);
    if (last?.content === content) return last;
    const attempt = { id: newSaleId(), request, content, isUnanswered: false };
    this.attempts.set(of, attempt);
    return attempt;
  }
}
