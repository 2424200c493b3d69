import { type Observable, firstValueFrom } from 'rxjs';
import { type Sale } from '../../../domain/records/sale.ts';
import { newSaleId } from '../../core/connection/offline-storage-service.ts';
import { ApiError, isUnanswered } from '../../core/http/api-error.ts';

interface Attempt {
  id: string;
  request: object;
  /** The request but for its time of day and its shift, which another one may have followed. */
  content: string;
  isUnanswered: boolean;
}

const contentOf = (request: object): string =>
  JSON.stringify(request, (key, value: unknown) => {
    if (key === 'shiftId') return undefined;
    return key === 'saleDate' && typeof value === 'string' ? value.slice(0, 10) : value;
  });

/**
 * Sales on their way to the backend, by the cart or table they are made of. The same sale sent again keeps its id, so
 * that it counts once even if the first answer was lost.
 */
export class SaleAttempts {
  private readonly attempts = new Map<string, Attempt>();

  async send<Request extends object>(
    of: string,
    request: Request,
    post: (request: Request, id: string) => Observable<Sale>,
  ): Promise<Sale> {
    const attempt = this.attemptAt(of, request);
    try {
      const sale = await firstValueFrom(post(attempt.request as Request, attempt.id));
      this.attempts.delete(of);
      return sale;
    } catch (error) {
      if (isUnanswered(error)) attempt.isUnanswered = true;
      // What the backend refuses it hasn't recorded before; without a session it hasn't looked.
      else if (error instanceof ApiError && error.status !== 401) this.attempts.delete(of);
      throw error;
    }
  }

  /** True after a lost answer: what is missing on the shelves may be what this very sale took. */
  mayBeRecorded(of: string): boolean {
    return !!this.attempts.get(of)?.isUnanswered;
  }

  /** The next customer may buy just the same. */
  forget(of: string): void {
    this.attempts.delete(of);
  }

  private attemptAt(of: string, request: object): Attempt {
    const content = contentOf(request);
    const last = this.attempts.get(of);
    if (last?.content === content) return last;
    const attempt = { id: newSaleId(), request, content, isUnanswered: false };
    this.attempts.set(of, attempt);
    return attempt;
  }
}
