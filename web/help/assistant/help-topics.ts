import { Component, computed, inject, output } from '@angular/core';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Icon } from '../../core/ui/icon.ts';
import { type HelpArticle, type HelpCategory } from './article.ts';
import { HelpCatalogue } from './help-catalogue.ts';
import { assistantTexts } from './texts.ts';

const LABELS = {
  start: 'helpCatStart',
  selling: 'helpCatSelling',
  products: 'helpCatProducts',
  purchases: 'helpCatPurchases',
  returns: 'helpCatReturns',
  followUp: 'helpCatFollowUp',
  cash: 'helpCatCash',
  stock: 'helpCatStock',
  settings: 'helpCatSettings',
} as const satisfies Record<HelpCategory, keyof typeof assistantTexts>;

/** All questions that have an answer, by topic. */
@Component({
  selector: 'app-help-topics',
  imports: [Icon],
  template: `
    <button type="button" class="button quiet small" (click)="closed.emit()">
      <svg icon="arrowRight" class="back"></svg>{{ t('helpBackToChat') }}
    </button>
    @for (topic of topics(); track topic.category) {
      <details [open]="$first">
        <summary>
          <strong>{{ t(labels[topic.category]) }}</strong>
          <span class="badge num">{{ topic.articles.length }}</span>
        </summary>
        @for (article of topic.articles; track article.id) {
          <button type="button" class="menu-item" (click)="picked.emit(article)">
            {{ catalogue.text(article).q }}
          </button>
        }
      </details>
    }
  `,
  styles: `
    :host {
      display: grid;
      justify-items: start;
    }

    .back:not(:dir(rtl)) {
      scale: -1 1;
    }

    details {
      inline-size: 100%;
      border-block-end: 1px solid var(--border-color-soft);
    }

    summary {
      padding-block: var(--space-3);
      cursor: pointer;
    }

    strong {
      margin-inline-end: var(--space-2);
    }
  `,
})
export class HelpTopics {
  readonly closed = output();
  readonly picked = output<HelpArticle>();

  protected readonly catalogue = inject(HelpCatalogue);
  protected readonly t = injectTexts(assistantTexts);
  protected readonly labels = LABELS;
  protected readonly topics = computed(() => this.catalogue.topics());
}
