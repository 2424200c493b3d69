import { Component, inject, input, output } from '@angular/core';
import { tap } from 'rxjs';
import { type BusinessHours } from '../../../domain/business-day.ts';
import { type Purchase } from '../../../domain/records/purchase.ts';
import { PurchaseService } from '../../api/purchase-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { NotificationService } from '../../core/notifications/notification-service.ts';
import { CancelDocumentDialog, type CancelRequest } from '../../parties/shared/taking-back.ts';
import { purchaseTexts } from './texts.ts';

@Component({
  selector: 'app-cancel-purchase',
  imports: [CancelDocumentDialog],
  template: `
    <app-cancel-document
      kind="purchase"
      [number]="purchase().id"
      [date]="purchase().purchaseDate"
      [hours]="hours()"
      [cancel]="cancel"
      (cancelled)="cancelled.emit()"
      (closed)="closed.emit()"
    />
  `,
})
export class CancelPurchaseDialog {
  readonly purchase = input.required<Purchase>();
  readonly hours = input.required<BusinessHours>();
  readonly cancelled = output();
  readonly closed = output();

  private readonly service = inject(PurchaseService);
  private readonly notifications = inject(NotificationService);
  private readonly t = injectTexts(purchaseTexts);

  protected readonly cancel = ({ backdateToOriginal }: CancelRequest) =>
    this.service
      .cancel(this.purchase().id, backdateToOriginal)
      .pipe(tap(({ usedProducts }) => this.tellWhatStays(usedProducts)));

  private tellWhatStays(products: readonly string[]): void {
    if (!products.length) return;
    const names = products.join(' · ');
    this.notifications.showToast(this.t('usedAtCancelledCost', { names }), 'critical');
  }
}
