import { DestroyRef, computed, inject, signal } from '@angular/core';

const screens = signal(0);

/** Whether a screen is open where people sell: what else opens stands beside it, and never lies on it. */
export const isWholeWidthNeeded = computed(() => screens() > 0);

/** Called by such a screen when it is made. */
export function needsWholeWidth(): void {
  screens.update(count => count + 1);
  inject(DestroyRef).onDestroy(() => screens.update(count => count - 1));
}
