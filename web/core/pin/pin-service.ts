import { Injectable, inject, signal } from '@angular/core';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { ClientConfigService } from '../config/client-config-service.ts';
import { localStore } from '../local-store.ts';
import { type PinTitle } from './pin-titles.ts';

export const PIN_LENGTH = 4;

export interface PinRequest {
  title: PinTitle;
  accept(): void;
  refuse(): void;
}

const HASH_KEY = 'supervisor_pin_hash';
const CONSIDERED_KEY = 'pin_default_initialized';

const hash = (pin: string): string => bytesToHex(sha256(utf8ToBytes(pin)));

/** The supervisor PIN of this device, asked for before something sensitive. */
@Injectable({ providedIn: 'root' })
export class PinService {
  private readonly config = inject(ClientConfigService);

  /** What `PinDialog` asks for. A newer request takes the place of an older one, which then stays unanswered. */
  readonly request = signal<PinRequest | null>(null);

  /** Resolves once the PIN was given, at once when none is set; rejects when the user gives up. */
  requirePin(title: PinTitle = 'pinRequired'): Promise<void> {
    if (!this.isSet()) return Promise.resolve();
    return new Promise((resolve, reject) => {
      const settle = (answer: () => void) => (): void => {
        this.request.set(null);
        answer();
      };
      this.request.set({
        title,
        accept: settle(resolve),
        refuse: settle(() => reject(new Error('No PIN was given'))),
      });
    });
  }

  /** The same as an answer: whether the user may go on. */
  isGiven(title?: PinTitle): Promise<boolean> {
    return this.requirePin(title).then(
      () => true,
      () => false,
    );
  }

  isSet(): boolean {
    return !!localStore.text(HASH_KEY);
  }

  isRight(pin: string): boolean {
    return localStore.text(HASH_KEY) === hash(pin);
  }

  /** False when the device can't store it. */
  setPin(pin: string): boolean {
    return localStore.write(HASH_KEY, hash(pin));
  }

  removePin(): void {
    localStore.remove(HASH_KEY);
  }

  /** The PIN that the build gives a new installation. */
  get defaultPin(): string | undefined {
    return this.config.get().defaultSupervisorPin;
  }

  /** Sets the build's PIN, once per installation and only where none is set; true when it did. */
  initDefault(): boolean {
    if (localStore.text(CONSIDERED_KEY)) return false;
    localStore.write(CONSIDERED_KEY, 'true');
    return !!this.defaultPin && !this.isSet() && this.setPin(this.defaultPin);
  }
}
