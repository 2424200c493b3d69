import { DestroyRef, inject } from '@angular/core';
import { type Observable, type ObservableInput, Subject, defer, from, takeUntil } from 'rxjs';

/**
 * Only the latest answer counts: `private readonly newest = latest();`, then
 * `this.newest(this.api.get(path)).subscribe(…)`. A newer call, or the end of the component, drops the older one.
 */
export function latest(): <T>(answer: ObservableInput<T>) => Observable<T> {
  const newer = new Subject<void>();
  inject(DestroyRef).onDestroy(() => newer.next());
  return answer =>
    defer(() => {
      newer.next();
      return from(answer).pipe(takeUntil(newer));
    });
}
