import { Component, DestroyRef, ElementRef, afterNextRender, inject, input, output } from '@angular/core';
import { type Purchase } from '../../../domain/records/purchase.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Icon } from '../../core/ui/icon.ts';
import { type ChosenAction, type Offer, labelsOf } from './purchase-rules.ts';
import { purchaseTexts } from './texts.ts';

const SHOWN_FOR = 10_000;

/** Says for a while that a purchase is saved, and what can be done with it at once. */
@Component({
  selector: 'app-purchase-saved',
  imports: [Icon],
  template: `
    <span>{{ t('purchaseSavedToast', { id: purchase().id }) }}</span>
    <button type="button" class="button quiet small" (click)="choose('print')">{{ t('print') }}</button>
    <button type="button" class="button quiet small" (click)="choose('saveAsPdf')">
      {{ t('saveAsPdf') }}
    </button>
    @if (hasLabels()) {
      <button type="button" class="button quiet small" (click)="choose('printBarcodes')">
        {{ t('printBarcodes') }}
      </button>
    }
    <button
      type="button"
      class="button quiet small icon"
      [attr.aria-label]="t('close')"
      (click)="closed.emit()"
    >
      <svg icon="x"></svg>
    </button>
  `,
  styleUrl: '../../core/ui/toast.css',
  styles: `
    :host {
      flex-wrap: wrap;
      gap: var(--space-1) !important;
    }
    :host::before {
      margin-inline-end: var(--space-2);
    }
  `,
  host: { popover: 'manual', role: 'status' },
})
export class SavedNotice {
  readonly purchase = input.required<Purchase>();
  readonly codes = input.required<Offer['codes']>();
  readonly chosen = output<ChosenAction>();
  readonly closed = output();

  protected readonly t = injectTexts(purchaseTexts);
  protected readonly hasLabels = () => labelsOf(this.purchase(), this.codes()).length > 0;

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => element.showPopover());
    const timer = setTimeout(() => this.closed.emit(), SHOWN_FOR);
    inject(DestroyRef).onDestroy(() => clearTimeout(timer));
  }

  protected choose(action: ChosenAction['action']): void {
    const purchase = this.purchase();
    this.closed.emit();
    this.chosen.emit({ action, purchase });
  }
}
