import { Component, inject, input, output } from '@angular/core';
import { map } from 'rxjs';
import { type Purchase } from '../../../domain/records/purchase.ts';
import { DocumentMoney } from '../../core/currency/document-money.ts';
import { type Attempt } from '../../core/http/attempt.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { ReturnDialog, type ReturnRequest } from '../../parties/shared/taking-back.ts';
import { PurchaseService } from '../shared/purchase-service.ts';
import { purchaseTexts } from './texts.ts';

@Component({
  selector: 'app-return-purchase',
  imports: [ReturnDialog],
  template: `
    <app-return-goods
      [document]="t('purchase') + ' #' + purchase().id"
      [isDiscounted]="!!purchase().discountAmount"
      [load]="load"
      [write]="write"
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
  private readonly money = inject(DocumentMoney);
  protected readonly t = injectTexts(purchaseTexts);

  protected readonly load = () =>
    this.service
      .getReturnableItems(this.purchase().id)
      .pipe(
        map(items =>
          items.map(({ purchaseItemId: id, costPerItem: price, ...item }) => ({ ...item, id, price })),
        ),
      );

  protected readonly write = (amount: number) => this.money.base(amount, this.purchase());

  protected readonly send = ({ lines, reason }: ReturnRequest, attempt: Attempt) => {
    const items = lines.map(({ id, quantity }) => ({ purchaseItemId: id, quantity }));
    return this.service.returnItems(this.purchase().id, { items, reason }, attempt);
  };
}
