import { Component, booleanAttribute, computed, inject, input } from '@angular/core';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { DayPipe, dayText } from '../../core/ui/day.ts';
import { RowBlock, inBlocks } from '../../core/ui/row-block.ts';
import { type DocumentRow } from './document-rows.ts';
import { cashBookTexts } from './texts.ts';

/** The day's sales or purchases. */
@Component({
  selector: 'app-document-table',
  imports: [DayPipe, RowBlock],
  template: `
    <table class="table">
      <thead>
        <tr>
          <th>{{ t('id') }}</th>
          <th>{{ t('date') }}</th>
          <th>{{ t(isBought() ? 'supplier' : 'client') }}</th>
          <th class="amount">{{ t('items') }}</th>
          <th class="amount">{{ t(isBought() ? 'totalCost' : 'totalAmount') }}</th>
          <th>{{ t('payment') }}</th>
          @if (isBought()) {
            <th>{{ t('status') }}</th>
          }
        </tr>
      </thead>
      @for (block of blocks(); track $index) {
        <tbody [appRowBlock]="block" #near="rowBlock">
          @for (row of near.rows(); track row.id) {
            <tr [class.void]="row.isCancelled" [class.return]="row.isReturn">
              <td class="title">
                <span class="marks">
                  <span class="num">#{{ row.id }}</span>
                  @if (row.isCancelled && !isBought()) {
                    <span class="badge danger">{{ t('cancelled') }}</span>
                  }
                  @if (row.isReturn) {
                    <span class="badge warning">{{ t('return') }}</span>
                  }
                  @if (row.originalId) {
                    <small class="muted">
                      ({{ t('from') }} <span class="num">#{{ row.originalId }}</span
                      >)
                    </small>
                  }
                </span>
              </td>
              <td [attr.data-label]="t('date')">
                <span class="marks">
                  <span class="num">{{ row.date | day: 'dayTime' }}</span>
                  @if (row.entered) {
                    <span class="badge info" [title]="enteredText(row.entered)">{{
                      t('cashBookBackdated')
                    }}</span>
                  }
                </span>
              </td>
              <td [attr.data-label]="t(isBought() ? 'supplier' : 'client')" [class.empty]="!row.party">
                <bdi class="clamp" [title]="row.party ?? ''">{{ row.party }}</bdi>
              </td>
              <td class="amount" [attr.data-label]="t('items')" [class.empty]="!row.lines">
                <span class="num">{{ row.lines || '' }}</span>
              </td>
              <td class="amount" [attr.data-label]="t(isBought() ? 'totalCost' : 'totalAmount')">
                <strong class="num sum">{{
                  currencies.formatInCurrency(
                    row.amount,
                    row.currencyMode || currencies.getBaseCurrency(),
                    true
                  )
                }}</strong>
              </td>
              <td [attr.data-label]="t('payment')" [class.empty]="!row.payment">
                @switch (row.payment) {
                  @case ('PAID') {
                    <span class="badge success">{{ t('paid') }}</span>
                  }
                  @case ('PARTIAL') {
                    <span class="badge warning">{{ t('partial') }}</span>
                  }
                  @case ('UNPAID') {
                    <span class="badge danger">{{ t('unpaid') }}</span>
                  }
                }
              </td>
              @if (isBought()) {
                <td [attr.data-label]="t('status')">
                  <span class="badge" [class]="row.isCancelled ? 'danger' : 'success'">{{
                    t(row.isCancelled ? 'cancelled' : 'received')
                  }}</span>
                </td>
              }
            </tr>
          }
        </tbody>
      }
    </table>
  `,
  styles: `
    .marks {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-1) var(--space-2);
    }
    .void {
      color: var(--ink-muted);
    }
    .void .sum {
      text-decoration: line-through;
    }
    .return {
      background: color-mix(in oklab, var(--warning-soft) 45%, transparent);
    }
  `,
})
export class DocumentTable {
  readonly rows = input.required<readonly DocumentRow[]>();
  /** Purchases, not sales. */
  readonly isBought = input(false, { transform: booleanAttribute });

  protected readonly currencies = inject(CurrencyService);
  protected readonly t = injectTexts(cashBookTexts);
  protected readonly blocks = computed(() => inBlocks(this.rows()));

  protected enteredText(entered: string): string {
    return this.t('cashBookBackdatedTooltip', { entered: dayText(entered, 'dayTime') });
  }
}
