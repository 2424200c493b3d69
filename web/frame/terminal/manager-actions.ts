import { Injectable, computed, inject, signal } from '@angular/core';
import { TillModeService } from '../../core/device/till-mode-service.ts';
import { type PlatformKind, platformKind } from '../../core/environment/environment.ts';
import { type PinAction } from '../../core/environment/host-bridge.ts';
import { clearMobileConfig } from '../../core/environment/phone-bridge.ts';
import { PinService } from '../../core/pin/pin-service.ts';
import { ShopServer } from '../start/shop-server.ts';

const mobileEscapeActions = ({ platform }: { platform: PlatformKind }): readonly PinAction[] =>
  platform === 'android' ? ['unlock', 'changeServer'] : [];

export const actionLabels = {
  unlock: 'mobileSheetUnlock',
  changeServer: 'mobileSheetChangeServer',
} as const satisfies Record<PinAction, string>;

/** What a manager may do on a locked phone, once the supervisor PIN was given. */
@Injectable({ providedIn: 'root' })
export class ManagerActions {
  private readonly tillMode = inject(TillModeService);
  private readonly pin = inject(PinService);
  private readonly server = inject(ShopServer);

  readonly isSheetOpen = signal(false);
  readonly available = computed(() =>
    mobileEscapeActions({ platform: platformKind() }).filter(
      action => action !== 'unlock' || this.tillMode.locked,
    ),
  );

  async run(action: PinAction): Promise<void> {
    this.isSheetOpen.set(false);
    if (!(await this.pin.isGiven('posEscapeHatch'))) return;
    if (action === 'unlock') return this.tillMode.unlockManagerMode();
    clearMobileConfig();
    this.server.setup.set({ reason: null });
  }
}
