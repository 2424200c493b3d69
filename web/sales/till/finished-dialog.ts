import { Component, inject, input, output, signal } from '@angular/core';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { GoodsNamePipe } from '../../core/ui/goods-name.ts';
import { Icon } from '../../core/ui/icon.ts';
import { UnitLabelPipe } from '../../core/ui/unit-label.ts';
import { ReceiptPrintService } from '../../printing/shared/receipt-print-service.ts';
import { type FinishedSale } from './checkout.ts';
import { tillTexts } from './texts.ts';

/** Says that a sale is recorded. The next customer's cart is open already. */
@Component({
  selector: 'app-finished-dialog',
  imports: [Dialog, GoodsNamePipe, Icon, UnitLabelPipe],
  templateUrl: './finished-dialog.html',
  styleUrl: './finished-dialog.css',
})
export class FinishedDialog {
  readonly finished = input.required<FinishedSale>();
  readonly closed = output();
  protected readonly t = injectTexts(tillTexts);
  protected readonly printing = inject(ReceiptPrintService);
  protected readonly hasPrintFailed = signal(false);

  protected async print(): Promise<void> {
    this.hasPrintFailed.set(!(await this.printing.print(this.finished().sale)));
  }
}
