import { Component, inject } from '@angular/core';
import { RouterOutlet } from '@angular/router';
import { RefusedSales } from './core/connection/refused-sales.ts';
import { PosEscapeHatchService } from './core/device/pos-escape-hatch-service.ts';
import { NotificationService } from './core/notifications/notification-service.ts';
import { PinDialog } from './core/pin/pin-dialog.ts';
import { Toast } from './core/ui/toast.ts';

@Component({
  selector: 'app-root',
  imports: [PinDialog, RefusedSales, RouterOutlet, Toast],
  template: `
    <app-refused-sales />
    <router-outlet />
    <app-pin-modal />
    @if (notifications.activeToast; as toast) {
      <app-toast
        [message]="toast.message"
        [variant]="toast.variant"
        (dismissed)="notifications.dismissToast()"
      />
    }
  `,
})
export class App {
  protected readonly notifications = inject(NotificationService);

  constructor() {
    inject(PosEscapeHatchService);
  }
}
