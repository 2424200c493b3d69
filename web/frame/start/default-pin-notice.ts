import { Injectable, inject, signal } from '@angular/core';
import { localStore } from '../../core/local-store.ts';
import { PinService } from '../../core/pin/pin-service.ts';

const STORE_KEY = 'pin_default_notice';

/** Tells that the supervisor PIN is still the one that the build gave, until somebody has read it. */
@Injectable({ providedIn: 'root' })
export class DefaultPinNotice {
  private readonly pin = inject(PinService);
  readonly isOpen = signal(!!localStore.text(STORE_KEY));

  check(): void {
    if (!this.pin.initDefault()) return;
    // The set-up of a new shop reloads the page before anybody could have read it.
    localStore.write(STORE_KEY, 'open');
    this.isOpen.set(true);
  }

  dismiss(): void {
    localStore.remove(STORE_KEY);
    this.isOpen.set(false);
  }
}
