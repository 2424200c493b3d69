import { Component, inject, input, output } from '@angular/core';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { ScrollArea } from '../../core/ui/scroll-area.ts';
import { type CurrencyTotal } from '../../printing/shared/cash-book-summary.ts';
import { cashBookTexts } from './texts.ts';

/** One kind of movement of the day. Its table goes between the tags, what is marked `sum` beside the heading. */
@Component({
  selector: 'app-day-section',
  imports: [ScrollArea],
  template: `
    <header>
      <div>
        <h2>{{ heading() }}</h2>
        @if (hint()) {
          <p class="muted small">{{ hint() }}</p>
        }
      </div>
      <p class="sums">
        @if (totals().length) {
          <span class="muted">{{ t('total') }}:</span>
        }
        @for (each of totals(); track each.currency) {
          <strong class="num">{{ currencies.formatInCurrency(each.total, each.currency, true) }}</strong>
        }
        <ng-content select="[sum]" />
      </p>
    </header>
    @if (!rows()) {
      <p class="banner danger" role="alert">
        {{ t('cashBookLoadError') }}
        <button type="button" class="button small" (click)="retried.emit()">{{ t('tryAgain') }}</button>
      </p>
    } @else if (!rows()!.length) {
      <p class="muted">{{ empty() }}</p>
    } @else {
      <div class="table-box" appScrollArea><ng-content /></div>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--space-3);
      margin-block-start: var(--space-3);
    }
    header {
      display: flex;
      flex-wrap: wrap;
      align-items: end;
      justify-content: space-between;
      gap: var(--space-1) var(--space-4);
    }
    .sums {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-1) var(--space-4);
    }
    /* A table that is a component of its own. */
    .table-box > ::ng-deep :not(table) {
      display: block;
    }
  `,
})
export class DaySection {
  readonly heading = input.required<string>();
  readonly hint = input('');
  /** Null when they couldn't be read. */
  readonly rows = input.required<readonly unknown[] | null>();
  readonly totals = input<readonly CurrencyTotal[]>([]);
  readonly empty = input('');
  readonly retried = output();

  protected readonly currencies = inject(CurrencyService);
  protected readonly t = injectTexts(cashBookTexts);
}
