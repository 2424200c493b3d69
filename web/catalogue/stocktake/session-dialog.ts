import { Component, computed, inject, input, output } from '@angular/core';
import { type StocktakeSession } from '../../../domain/records/stocktake.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { DayPipe } from '../../core/ui/day.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { Icon } from '../../core/ui/icon.ts';
import { OutcomePrinter } from './outcome-printer.ts';
import { OutcomeTable } from './outcome-table.ts';
import { buildDetailRows } from './outcome.ts';
import { statusLooks } from './status.ts';
import { stocktakeTexts } from './texts.ts';

/** One stocktake of the past, or the one that is open. */
@Component({
  selector: 'app-session-dialog',
  imports: [DayPipe, Dialog, Icon, OutcomeTable],
  template: `
    <app-dialog
      size="large"
      [heading]="t('numbered', { name: t('sessionLabel'), id: session().id })"
      [backdropCloses]="true"
      (closed)="closed.emit()"
    >
      <div class="stack">
        <p class="muted">
          <span class="badge" [class]="look()[1]">{{ t(look()[0]) }}</span>&ngsp;
          <span class="num">{{ session().openedAt | day: 'dayTime' }}</span>
          @if (session().openedBy; as name) {
            · <bdi>{{ name }}</bdi>
          }
          @if (session().closedAt && session().approvedBy) {
            · {{ t('stocktakeHistoryApprovedBy') }}: <bdi>{{ session().approvedBy }}</bdi>
          }
        </p>
        @if (session().note) {
          <p>
            <bdi>{{ session().note }}</bdi>
          </p>
        }
        @if (rows().length) {
          <app-outcome-table [rows]="rows()" [rowsLabel]="t('stocktakeConfirmAdjustments')" />
        } @else {
          <p>{{ t('stocktakeHistoryNoAdjustments') }}</p>
        }
      </div>
      <footer>
        <button type="button" class="button" (click)="closed.emit()">{{ t('back') }}</button>
        <button type="button" class="button" (click)="printer.print(session())">
          <svg icon="printer"></svg>{{ t('print') }}
        </button>
      </footer>
    </app-dialog>
  `,
})
export class SessionDialog {
  readonly session = input.required<StocktakeSession>();
  readonly closed = output();

  protected readonly printer = inject(OutcomePrinter);
  protected readonly t = injectTexts(stocktakeTexts);
  protected readonly look = computed(() => statusLooks[this.session().status]);
  protected readonly rows = computed(() => buildDetailRows(this.session()));
}
