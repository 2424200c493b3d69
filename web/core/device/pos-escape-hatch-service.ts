import { Injectable, inject } from '@angular/core';
import { clientMode } from '../environment/environment.ts';
import { hostBridge } from '../environment/host-bridge.ts';
import { PinService } from '../pin/pin-service.ts';

/** Answers a terminal's host when its escape menu asks for the supervisor PIN. */
@Injectable({ providedIn: 'root' })
export class PosEscapeHatchService {
  constructor() {
    const pin = inject(PinService);
    const bridge = hostBridge();
    if (clientMode() !== 'pos' || !bridge?.onRequestPin || !bridge.reportPinResult) return;
    bridge.onRequestPin(action => {
      pin.requirePin('posEscapeHatch').then(
        () => bridge.reportPinResult?.(action, true),
        () => bridge.reportPinResult?.(action, false),
      );
    });
  }
}
