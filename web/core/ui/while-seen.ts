import { DOCUMENT, DestroyRef, inject } from '@angular/core';

/**
 * Runs every so often, and when the user comes back to the window, while the component lives; never behind other
 * windows: `whileSeen(10_000, () => this.load());`
 */
export function whileSeen(everyMs: number, task: () => void): void {
  const document = inject(DOCUMENT);
  const run = () => document.hidden || task();
  const timer = setInterval(run, everyMs);
  document.addEventListener('visibilitychange', run);
  inject(DestroyRef).onDestroy(() => {
    clearInterval(timer);
    document.removeEventListener('visibilitychange', run);
  });
}
