import { Component, computed, inject, input, output } from '@angular/core';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { CostOnly } from '../../core/session/cost-only.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { RowBlock, inBlocks } from '../../core/ui/row-block.ts';
import { UnitLabelPipe } from '../../core/ui/unit-label.ts';
import { changeText, quantityText } from '../shared/quantity-text.ts';
import { type CountRow } from './count-row.ts';
import { stocktakeTexts } from './texts.ts';

/** What an approval is about to change, as far as it is known before. */
@Component({
  selector: 'app-approval-dialog',
  imports: [CostOnly, Dialog, RowBlock, UnitLabelPipe],
  templateUrl: './approval-dialog.html',
  styles: `
    .gain {
      color: var(--success);
    }
    .loss {
      color: var(--danger);
    }
  `,
})
export class ApprovalDialog {
  readonly rows = input.required<readonly CountRow[]>();
  readonly confirmed = output();
  readonly closed = output();

  protected readonly currency = inject(CurrencyService);
  protected readonly t = injectTexts(stocktakeTexts);
  protected readonly quantityText = quantityText;
  protected readonly changeText = changeText;
  protected readonly blocks = computed(() => inBlocks(this.rows()));
}
