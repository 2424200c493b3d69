import { Component, input } from '@angular/core';
import { type Purchase } from '../../../domain/records/purchase.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { purchaseTexts } from './texts.ts';

/** Whether the goods came in or the purchase was cancelled, and whether it is a return. */
@Component({
  selector: 'app-purchase-state',
  template: `
    @if (purchase().status === 'CANCELLED') {
      <span class="badge danger">{{ t('cancelled') }}</span>
    } @else {
      <span class="badge success">{{ t('received') }}</span>
    }
    @if (purchase().type === 'RETURN') {
      <span class="badge info">{{ t('return') }}</span>
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      flex-wrap: wrap;
      gap: var(--space-1);
    }
  `,
})
export class PurchaseState {
  readonly purchase = input.required<Purchase>();
  protected readonly t = injectTexts(purchaseTexts);
}
