import { Component, inject, input, output } from '@angular/core';
import { map } from 'rxjs';
import { type Sale } from '../../../domain/records/sale.ts';
import { SaleService } from '../../api/sale-service.ts';
import { type Attempt } from '../../core/http/attempt.ts';
import { ReturnDialog, type ReturnRequest } from '../../parties/shared/taking-back.ts';

@Component({
  selector: 'app-return-sale',
  imports: [ReturnDialog],
  template: `
    <app-return-goods
      [document]="'#' + sale().id"
      [isDiscounted]="!!sale().discountAmount"
      [load]="load"
      kind="sale"
      [of]="sale()"
      [preview]="preview"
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

  protected readonly load = () =>
    this.service
      .getReturnableItems(this.sale().id)
      .pipe(
        map(items =>
          items.map(({ saleItemId: id, pricePerItem: price, ...item }) => ({ ...item, id, price })),
        ),
      );

  protected readonly preview = (request: ReturnRequest) =>
    this.service.previewReturn(this.sale().id, toRequest(request));

  protected readonly send = (request: ReturnRequest, attempt: Attempt) =>
    this.service.returnItems(this.sale().id, toRequest(request), attempt);
}

const toRequest = ({ lines, ...request }: ReturnRequest) => ({
  ...request,
  items: lines.map(({ id, quantity }) => ({ saleItemId: id, quantity })),
});
