import { Component, inject } from '@angular/core';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { LiveCart } from './live-cart.ts';
import { sellingTexts } from './texts.ts';

/** Who is credited with the whole sale; nothing in shops without commissions. */
@Component({
  selector: 'app-sale-worker',
  template: `
    @if (live.workers().length) {
      <div class="workers" role="group" [attr.aria-label]="t('wkSaleLabel')">
        <span class="muted small">{{ t('wkSaleLabel') }}</span>
        @for (worker of live.workers(); track worker.id) {
          <button
            type="button"
            class="chip"
            [attr.aria-pressed]="worker.id === live.cart().workerId"
            (click)="choose(worker.id)"
          >
            <bdi>{{ worker.name }}</bdi>
          </button>
        }
        <button
          type="button"
          class="chip"
          [attr.aria-pressed]="live.cart().workerId === null"
          (click)="choose(null)"
        >
          {{ t('wkNoWorker') }}
        </button>
      </div>
    }
  `,
  styleUrl: './sale-worker.css',
})
export class SaleWorker {
  protected readonly live = inject(LiveCart);
  protected readonly t = injectTexts(sellingTexts);

  protected choose(workerId: number | null): void {
    this.live.change(cart => ({ ...cart, workerId }));
  }
}
