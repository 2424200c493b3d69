import { Component, computed, inject, input, output } from '@angular/core';
import { type StocktakeSession } from '../../../domain/records/stocktake.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { DayPipe } from '../../core/ui/day.ts';
import { Icon } from '../../core/ui/icon.ts';
import { OutcomePrinter } from './outcome-printer.ts';
import { OutcomeTable } from './outcome-table.ts';
import { buildDetailRows } from './outcome.ts';
import { stocktakeTexts } from './texts.ts';

/** What an approval has just done. */
@Component({
  selector: 'app-outcome-view',
  imports: [DayPipe, Icon, OutcomeTable],
  template: `
    <div class="stack">
      <div class="banner success" role="status">
        <svg icon="circleCheck"></svg>
        <span>
          <b>{{ t('stocktakeResultTitle') }}</b>
          {{ t('sessionLabel') }} <span class="num">#{{ session().id }}</span> ·
          <span class="num">{{ session().openedAt | day: 'dayTime' }}</span>
          @if (session().approvedBy; as name) {
            · {{ t('stocktakeHistoryApprovedBy') }}: <bdi>{{ name }}</bdi>
          }
        </span>
      </div>
      <app-outcome-table [rows]="rows()" [rowsLabel]="t('stocktakeResultRows')" />
      @if (!rows().length) {
        <p>{{ t('stocktakeResultPerfect') }}</p>
      }
      <div class="buttons end">
        <button type="button" class="button" (click)="printer.print(session())">
          <svg icon="printer"></svg>{{ t('print') }}
        </button>
        <button type="button" class="button primary" (click)="done.emit()">
          {{ t('stocktakeResultDone') }}
        </button>
      </div>
    </div>
  `,
  styles: `
    b {
      display: block;
    }
    .end {
      justify-content: flex-end;
    }
  `,
})
export class OutcomeView {
  readonly session = input.required<StocktakeSession>();
  readonly done = output();

  protected readonly printer = inject(OutcomePrinter);
  protected readonly t = injectTexts(stocktakeTexts);
  protected readonly rows = computed(() => buildDetailRows(this.session()));
}
