import { Injectable, signal } from '@angular/core';
import { apiBaseUrl, deviceId } from '../../core/environment/environment.ts';
import { readMobileConfig } from '../../core/environment/phone-bridge.ts';
import {
  type HandshakeResponse,
  handshakeUrl,
  handshakeVerdict,
  normaliseServerInput,
} from '../../core/environment/server-connect.ts';

const ANSWER_WITHIN = 8000;

/** Whether the phone can work with the server it was connected to. */
@Injectable({ providedIn: 'root' })
export class PhoneServer {
  /** While set, the phone has to be connected to a server first; `reason` is the key of the text that says why. */
  readonly setup = signal<{ reason: string | null } | null>(null);

  /** Opens the set-up and answers false unless the server accepts this phone. */
  async check(): Promise<boolean> {
    const saved = readMobileConfig();
    if (!saved) return this.refuse(null);
    if (!normaliseServerInput(saved).ok) return this.refuse('mobileSetupBadHost');
    const { ok, message } = handshakeVerdict(await shakeHands());
    return ok || this.refuse(message);
  }

  private refuse(reason: string | null): false {
    this.setup.set({ reason });
    return false;
  }
}

/** A bare request: the server may be any device that answers at this address. */
async function shakeHands(): Promise<{ status: number; body: HandshakeResponse | null }> {
  try {
    const url = handshakeUrl(apiBaseUrl(), deviceId());
    const answer = await fetch(url, { signal: AbortSignal.timeout(ANSWER_WITHIN) });
    const body = (await answer.json().catch(() => null)) as HandshakeResponse | null;
    return { status: answer.status, body };
  } catch {
    return { status: 0, body: null };
  }
}
