import { DestroyRef, type Signal, inject, signal } from '@angular/core';

/** Whether the window is like this, as long as the component lives: `isPhone = mediaQuery('(width <= 43.75em)')`. */
export function mediaQuery(query: string): Signal<boolean> {
  const list = matchMedia(query);
  const matches = signal(list.matches);
  const follow = () => matches.set(list.matches);
  list.addEventListener('change', follow);
  inject(DestroyRef).onDestroy(() => list.removeEventListener('change', follow));
  return matches.asReadonly();
}
