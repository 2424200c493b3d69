import { DestroyRef, type Signal, inject, signal } from '@angular/core';

/** The time, renewed every so often while the component lives: `protected readonly now = clock(60_000);` */
export function clock(everyMs = 1000): Signal<Date> {
  const now = signal(new Date());
  const timer = setInterval(() => now.set(new Date()), everyMs);
  inject(DestroyRef).onDestroy(() => clearInterval(timer));
  return now.asReadonly();
}
