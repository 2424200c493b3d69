import { Component, inject, input, output } from '@angular/core';
import { type BusinessHours } from '../../../domain/business-day.ts';
import { type Sale } from '../../../domain/records/sale.ts';
import { SaleService } from '../../api/sale-service.ts';
import { DocumentMoney } from '../../core/currency/document-money.ts';
import { Attempt } from '../../core/http/attempt.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { CancelDocumentDialog, type CancelRequest } from '../../parties/shared/taking-back.ts';
import { historyTexts } from './texts.ts';

@Component({
  selector: 'app-cancel-sale',
  imports: [CancelDocumentDialog],
  template: `
    <app-cancel-document
      kind="sale"
      [number]="sale().id"
      [date]="sale().saleDate"
      [hours]="hours()"
      [cancel]="cancel"
      (cancelled)="cancelled.emit()"
      (closed)="closed.emit()"
    >
      <dl class="details">
        @if (sale().discountAmount) {
          <div>
            <dt>{{ t('discount') }}</dt>
            <dd>
              <span class="num">−{{ money.base(sale().discountAmount, sale(), true) }}</span>
              @if (sale().discountType === 'PERCENTAGE') {
                &ngsp;<span class="num">({{ sale().discountValue }}%)</span>
              }
            </dd>
          </div>
        }
        <div>
          <dt>{{ t('totalAmount') }}</dt>
          <dd class="num">{{ money.own(sale().totalAmount, sale()) }}</dd>
        </div>
        <div>
          <dt>{{ t('items') }}</dt>
          <dd class="num">{{ sale().items?.length ?? 0 }}</dd>
        </div>
      </dl>
    </app-cancel-document>
  `,
})
export class CancelSaleDialog {
  readonly sale = input.required<Sale>();
  readonly hours = input.required<BusinessHours>();
  readonly cancelled = output();
  readonly closed = output();

  private readonly service = inject(SaleService);
  private readonly attempt = new Attempt('cancel-sale');
  protected readonly t = injectTexts(historyTexts);
  protected readonly money = inject(DocumentMoney);

  protected readonly cancel = (request: CancelRequest) =>
    this.service.cancelSale(this.sale().id, { itemIds: [], ...request }, this.attempt);
}
