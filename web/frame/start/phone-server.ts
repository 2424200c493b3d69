import { Injectable, inject, signal } from '@angular/core';
import { apiBaseUrl, deviceId } from '../../core/environment/environment.ts';
import { readMobileConfig } from '../../core/environment/phone-bridge.ts';
import {
  handshakeUrl,
  handshakeVerdict,
  normaliseServerInput,
} from '../../core/environment/server-connect.ts';
import { ReleaseNotesService } from '../../help/shared/release-notes-service.ts';
import { shakeHands } from '../server-setup/shake-hands.ts';

const ANSWER_WITHIN = 8000;

/** Whether the phone can work with the server it was connected to. */
@Injectable({ providedIn: 'root' })
export class PhoneServer {
  private readonly releaseNotes = inject(ReleaseNotesService);

  /** While set, the phone has to be connected to a server first; `reason` is the key of the text that says why. */
  readonly setup = signal<{ reason: string | null } | null>(null);

  /** Opens the set-up and answers false unless the server accepts this phone. */
  async check(): Promise<boolean> {
    const saved = readMobileConfig();
    if (!saved) return this.refuse(null);
    if (!normaliseServerInput(saved).ok) return this.refuse('mobileSetupBadHost');
    const answer = await shakeHands(handshakeUrl(apiBaseUrl(), deviceId()), ANSWER_WITHIN);
    const appVersion = await this.releaseNotes.appVersion();
    const { ok, message } = handshakeVerdict({ ...answer, appVersion });
    return ok || this.refuse(message);
  }

  private refuse(reason: string | null): false {
    this.setup.set({ reason });
    return false;
  }
}
