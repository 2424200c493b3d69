import { DecimalPipe } from '@angular/common';
import { Component, inject, input, output } from '@angular/core';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { Icon } from '../../core/ui/icon.ts';
import { UnitLabelPipe } from '../../core/ui/unit-label.ts';
import { type PricingOutlier } from './price-check.ts';
import { ProductForm } from './product-form.ts';
import { productFormTexts } from './texts.ts';

const badges = {
  loss: { text: 'outlierLoss', kind: 'danger' },
  zeroCost: { text: 'outlierZeroCost', kind: '' },
  highMarkup: { text: 'outlierHighMarkup', kind: 'warning' },
} as const;

/** Asks whether prices that look odd are meant. */
@Component({
  selector: 'app-price-check',
  imports: [DecimalPipe, Dialog, Icon, UnitLabelPipe],
  templateUrl: './price-check-dialog.html',
  styles: `
    li {
      display: grid;
      gap: var(--space-1);
      padding-block: var(--space-3);
      border-block-start: 1px solid var(--border-color-soft);
    }
    .row {
      flex-wrap: wrap;
      justify-content: space-between;
    }
  `,
})
export class PriceCheckDialog {
  readonly outliers = input.required<readonly PricingOutlier[]>();
  readonly confirmed = output();
  readonly closed = output();

  protected readonly t = injectTexts(productFormTexts);
  protected readonly currency = inject(ProductForm).native;
  protected readonly badges = badges;
}
