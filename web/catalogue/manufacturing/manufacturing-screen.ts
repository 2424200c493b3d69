import { Component, inject, signal } from '@angular/core';
import { type ManufacturingOrder } from '../../../domain/records/manufacturing.ts';
import { ManufacturingService } from '../../api/manufacturing-service.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { NotificationService } from '../../core/notifications/notification-service.ts';
import { CostOnly } from '../../core/session/cost-only.ts';
import { DayPipe } from '../../core/ui/day.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { EmptyState } from '../../core/ui/empty-state.ts';
import { Icon } from '../../core/ui/icon.ts';
import { ListView } from '../../core/ui/list-view.ts';
import { PageHead } from '../../core/ui/page-head.ts';
import { ServerList } from '../../core/ui/server-list.ts';
import { UnitLabelPipe } from '../../core/ui/unit-label.ts';
import { ManufacturingOrderDialog } from './manufacturing-order-dialog.ts';
import { manufacturingTexts } from './texts.ts';

@Component({
  selector: 'app-manufacturing',
  imports: [
    CostOnly,
    DayPipe,
    Dialog,
    EmptyState,
    Icon,
    ListView,
    ManufacturingOrderDialog,
    PageHead,
    UnitLabelPipe,
  ],
  templateUrl: './manufacturing-screen.html',
})
export class ManufacturingScreen {
  private readonly service = inject(ManufacturingService);
  private readonly notifications = inject(NotificationService);

  protected readonly currency = inject(CurrencyService);
  protected readonly t = injectTexts(manufacturingTexts);
  protected readonly orders = new ServerList({
    query: {},
    load: () => this.service.getRecentOrders(),
    explain: () => this.t('manufacturingLoadFailed'),
  });
  protected readonly isRecording = signal(false);
  protected readonly selected = signal<ManufacturingOrder | null>(null);

  constructor() {
    this.orders.load();
  }

  protected totalCost({ unitCost, quantityProduced }: ManufacturingOrder): string {
    return this.currency.formatBase((unitCost ?? 0) * quantityProduced);
  }

  protected saved(): void {
    this.isRecording.set(false);
    this.notifications.showToast(this.t('manufacturingSavedToast'), 'info');
    this.orders.load();
  }
}
