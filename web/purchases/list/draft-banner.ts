import { Component, computed, inject, input, output, signal } from '@angular/core';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { clock } from '../../core/ui/clock.ts';
import { Icon } from '../../core/ui/icon.ts';
import { type PurchaseDraft, PurchaseDraftService } from '../shared/purchase-draft-service.ts';
import { draftAge } from './draft-age.ts';
import { purchaseTexts } from './texts.ts';

/** Offers to go on with the purchase that this device has kept. */
@Component({
  selector: 'app-purchase-draft',
  imports: [Icon],
  template: `
    <div class="banner" [class]="isStale() ? 'warning' : 'info'">
      <svg icon="notebookPen"></svg>
      <div>
        <strong>{{ t('draftUnfinishedPurchase') }}</strong>
        <div class="small">
          <bdi>{{ summary().supplierName ?? t('draftNoSupplier') }}</bdi> ·
          {{ t('countedItems', { n: summary().lineCount }) }}
          @if (age(); as age) {
            · {{ t(age.text, { n: age.count ?? 0 }) }}
          }
        </div>
        @if (isStale()) {
          <div class="small">{{ t('draftStaleWarning') }}</div>
        }
      </div>
      <div class="buttons">
        @if (isDiscarding()) {
          <span>{{ t('draftDiscardConfirm') }}</span>
          <button type="button" class="button small" (click)="isDiscarding.set(false)">
            {{ t('cancel') }}
          </button>
          <button type="button" class="button small danger" (click)="discarded.emit()">
            {{ t('draftDiscardYes') }}
          </button>
        } @else {
          <button type="button" class="button small quiet" (click)="isDiscarding.set(true)">
            {{ t('draftDiscard') }}
          </button>
          <button type="button" class="button small primary" (click)="resumed.emit()">
            {{ t('draftResume') }}
          </button>
        }
      </div>
    </div>
  `,
  styles: `
    .banner {
      flex-wrap: wrap;
    }
    .banner > div:first-of-type {
      flex: 1 1 12rem;
    }
  `,
})
export class DraftBanner {
  readonly draft = input.required<PurchaseDraft>();
  readonly resumed = output();
  readonly discarded = output();

  private readonly drafts = inject(PurchaseDraftService);
  private readonly now = clock(60_000);

  protected readonly t = injectTexts(purchaseTexts);
  protected readonly isDiscarding = signal(false);
  protected readonly summary = computed(() => this.drafts.summarise(this.draft()));
  protected readonly isStale = computed(() => this.drafts.isStale(this.draft()));
  protected readonly age = computed(() => draftAge(this.summary().savedAt, this.now()));
}
