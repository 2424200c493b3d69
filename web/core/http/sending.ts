import { signal } from '@angular/core';
import { type Observable } from 'rxjs';
import { newsOfOthers } from './api-error.ts';

/** The request of a dialog. Pressing twice sends it once. */
export class Sending {
  readonly isBusy = signal(false);
  /** Why the last one failed. */
  readonly error = signal('');

  send<Answer>(
    request: Observable<Answer>,
    done: (answer: Answer) => void,
    explain: (error: unknown) => string,
  ): void {
    if (this.isBusy()) return;
    this.isBusy.set(true);
    this.error.set('');
    request.subscribe({
      next: answer => {
        this.isBusy.set(false);
        done(answer);
      },
      error: error => {
        this.isBusy.set(false);
        this.error.set(newsOfOthers(error) ?? explain(error));
      },
    });
  }
}
