import { Component, inject, input, output } from '@angular/core';
import { map } from 'rxjs';
import { type Purchase } from '../../../domain/records/purchase.ts';
import { PurchaseService } from '../../api/purchase-service.ts';
import { type Attempt } from '../../core/http/attempt.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { ReturnDialog, type ReturnRequest } from '../../parties/shared/taking-back.ts';
import { injectUsedGoodsNotice } from '../shared/used-goods.ts';
import { purchaseTexts } from './texts.ts';

@Component({
  selector: 'app-return-purchase',
  imports: [ReturnDialog],
  template: `
    <app-return-goods
      [document]="t('numbered', { name: t('purchase'), id: purchase().id })"
      [isDiscounted]="!!purchase().discountAmount"
      [load]="load"
      kind="purchase"
      [of]="purchase()"
      [preview]="preview"
      [send]="send"
      (returned)="returned.emit()"
      (closed)="closed.emit()"
    />
  `,
})
export class ReturnPurchaseDialog {
  readonly purchase = input.required<Purchase>();
  readonly returned = output();
  readonly closed = output();

  private readonly service = inject(PurchaseService);
  private readonly tellWhatStays = injectUsedGoodsNotice();
  protected readonly t = injectTexts(purchaseTexts);

  protected readonly load = () =>
    this.service
      .getReturnableItems(this.purchase().id)
      .pipe(
        map(items =>
          items.map(({ purchaseItemId: id, costPerItem: price, ...item }) => ({ ...item, id, price })),
        ),
      );

  protected readonly preview = (request: ReturnRequest) =>
    this.service.previewReturn(this.purchase().id, toRequest(request));

  protected readonly send = (request: ReturnRequest, attempt: Attempt) =>
    this.service.returnItems(this.purchase().id, toRequest(request), attempt).pipe(this.tellWhatStays);
}

const toRequest = ({ lines, ...request }: ReturnRequest) => ({
  ...request,
  items: lines.map(({ id, quantity }) => ({ purchaseItemId: id, quantity })),
});
