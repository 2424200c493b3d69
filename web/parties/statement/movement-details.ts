import { Component, computed, inject, input, model } from '@angular/core';
import { type AccountStatement, type StatementMovement } from '../../../domain/records/statement.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Icon } from '../../core/ui/icon.ts';
import { StatementPrintService, isSplitReceipt, isSupplier } from './statement-print-service.ts';
import { statementTexts } from './texts.ts';

/** What a movement was about. Its goods, or the documents that it paid, are listed on demand. */
@Component({
  selector: 'app-movement-details',
  imports: [Icon],
  template: `
    @if (movement().kind === 'CANCELLED_PAIR') {
      <p class="title">{{ wording.rowTitle(movement()) }}</p>
    }
    @if (wording.rowDetail(movement(), isSupplier(statement())); as detail) {
      <p>{{ detail }}</p>
    }
    @if (movement().itemCount; as n) {
      <span class="muted">{{ t('countedItems', { n }) }}</span>
    }
    @if (lines().length) {
      <button
        type="button"
        class="link no-print"
        [attr.aria-expanded]="isOpen()"
        (click)="isOpen.set(!isOpen())"
      >
        {{ t(toggle()) }}<svg icon="chevronDown" [class.turned]="isOpen()"></svg>
      </button>
      @if (isOpen()) {
        <ul>
          @for (line of lines(); track $index) {
            <li>{{ line }}</li>
          }
        </ul>
      }
    }
  `,
  styles: `
    :host {
      display: block;
      font-size: var(--text-sm);
      overflow-wrap: anywhere;
    }
    ul {
      margin: var(--space-1) 0 0;
      padding-inline-start: var(--space-4);
      text-align: start;
    }
    button {
      margin-inline-start: var(--space-2);
      display: inline-flex;
      align-items: center;
      gap: var(--space-1);
    }
    svg {
      transition: rotate var(--quick);
    }
    .turned {
      rotate: 180deg;
    }
  `,
})
export class MovementDetails {
  readonly statement = input.required<AccountStatement>();
  readonly movement = input.required<StatementMovement>();
  readonly isOpen = model.required<boolean>();

  protected readonly wording = inject(StatementPrintService);
  protected readonly t = injectTexts(statementTexts);
  protected readonly isSupplier = isSupplier;

  protected readonly lines = computed(() => {
    const [statement, movement] = [this.statement(), this.movement()];
    return isSplitReceipt(movement)
      ? movement.pieces!.map(piece => this.wording.pieceLine(statement, piece, movement))
      : (movement.itemsPreview ?? []).map(item => this.wording.itemLine(statement, item, movement));
  });
  protected readonly toggle = computed(() => {
    if (isSplitReceipt(this.movement())) return this.isOpen() ? 'stmtHideAllocation' : 'stmtShowAllocation';
    return this.isOpen() ? 'stmtHideItems' : 'stmtShowItems';
  });
}
