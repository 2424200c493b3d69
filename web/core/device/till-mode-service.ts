import { Injectable } from '@angular/core';
import { clientMode } from '../environment/environment.ts';
import { hostBridge } from '../environment/host-bridge.ts';
import { LiveValue } from '../live-value.ts';

/** A terminal starts locked to selling until a supervisor unlocks it. Elsewhere nothing is ever locked. */
@Injectable({ providedIn: 'root' })
export class TillModeService {
  private readonly isTerminal = clientMode() === 'pos';
  private readonly lock = new LiveValue(this.isTerminal);

  readonly locked$ = this.lock.changes;

  constructor() {
    if (this.isTerminal) hostBridge()?.onUnlockManagerModeRequest?.(() => this.unlockManagerMode());
  }

  /** Views that read it follow the lock. */
  get locked(): boolean {
    return this.lock.value;
  }

  unlockManagerMode(): void {
    this.lock.set(false);
  }

  backToTillMode(): void {
    if (this.isTerminal) this.lock.set(true);
  }
}
