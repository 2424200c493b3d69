import { Component, inject, input, output } from '@angular/core';
import { map } from 'rxjs';
import { type Sale } from '../../../domain/records/sale.ts';
import { DocumentMoney } from '../../core/currency/document-money.ts';
import { type Attempt } from '../../core/http/attempt.ts';
import { ReturnDialog, type ReturnRequest } from '../../parties/shared/taking-back.ts';
import { SaleService } from '../selling/sale-service.ts';

@Component({
  selector: 'app-return-sale',
  imports: [ReturnDialog],
  template: `
    <app-return-goods
      [document]="'#' + sale().id"
      [isDiscounted]="!!sale().discountAmount"
      [load]="load"
      [write]="write"
      [send]="send"
      (returned)="returned.emit()"
      (closed)="closed.emit()"
    />
  `,
})
export class ReturnSaleDialog {
  readonly sale = input.required<Sale>();
  readonly returned = output();
  readonly closed = output();

  private readonly service = inject(SaleService);
  private readonly money = inject(DocumentMoney);

  protected readonly load = () =>
    this.service
      .getReturnableItems(this.sale().id)
      .pipe(
        map(items =>
          items.map(({ saleItemId: id, pricePerItem: price, ...item }) => ({ ...item, id, price })),
        ),
      );

  protected readonly write = (amount: number) => this.money.base(amount, this.sale());

  protected readonly send = ({ lines, reason }: ReturnRequest, attempt: Attempt) => {
    const items = lines.map(({ id, quantity }) => ({ saleItemId: id, quantity }));
    return this.service.returnItems(this.sale().id, { items, reason }, attempt);
  };
}
