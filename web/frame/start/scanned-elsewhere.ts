import { Injectable, effect, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { NotificationService } from '../../core/notifications/notification-service.ts';
import { OverlayStack } from '../../core/overlay/overlay-stack.ts';
import { AuthService } from '../../core/session/auth-service.ts';
import { PermissionsService } from '../../core/session/permissions-service.ts';
import { BarcodeScannerService } from '../../devices/shared/barcode-scanner-service.ts';
import { frameTexts } from '../texts.ts';

/**
 * Sells the goods that are scanned on a page without a use for them: the till opens with them. While a dialog is open they
 * wait, as leaving the page would lose what was typed in it.
 */
@Injectable({ providedIn: 'root' })
export class ScannedElsewhere {
  private readonly notifications = inject(NotificationService);
  private readonly overlays = inject(OverlayStack);
  private readonly permissions = inject(PermissionsService);
  private readonly router = inject(Router);
  private readonly t = injectTexts(frameTexts);
  private readonly unsold = signal<readonly string[]>([]);

  constructor() {
    inject(BarcodeScannerService).scanned.subscribe(({ barcode, taken }) => !taken && this.take(barcode));
    inject(AuthService).currentUser$.subscribe(user => !user && this.unsold.set([]));
    effect(() => {
      if (this.unsold().length && this.overlays.leaveMenus()) this.sell();
    });
  }

  private take(barcode: string): void {
    if (!this.permissions.hasPermission('ADD_SALE')) return;
    this.unsold.update(codes => [...codes, barcode]);
    if (!this.overlays.leaveMenus())
      this.notifications.showToast(this.t('soldOnceClosed', { code: barcode }), 'info');
  }

  private sell(): void {
    // While the till is still loading, the codes before are in the address, too.
    const address = this.router.currentNavigation()?.extractedUrl ?? this.router.parseUrl(this.router.url);
    const codes = [...address.queryParamMap.getAll('barcode'), ...this.unsold()];
    this.unsold.set([]);
    void this.router.navigate(['/add-sale'], { queryParams: { barcode: codes } });
  }
}
