import { Component, booleanAttribute, inject, input } from '@angular/core';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { DayPipe } from '../../core/ui/day.ts';
import { cashBookTexts } from './texts.ts';

export interface CashMove {
  date: string;
  kind: string;
  name: string;
  /** Below 0 it went out. */
  amount: number;
  currencyMode: string;
  note?: string | null;
}

/** Cash that moved outside of sales, purchases and payments. */
@Component({
  selector: 'app-cash-move-table',
  imports: [DayPipe],
  template: `
    <table class="table">
      <thead>
        <tr>
          <th>{{ t('date') }}</th>
          <th>{{ about() }}</th>
          <th class="amount">{{ t('amount') }}</th>
          @if (hasNotes()) {
            <th>{{ t('notes') }}</th>
          }
        </tr>
      </thead>
      <tbody>
        @for (move of moves(); track $index) {
          <tr>
            <td [attr.data-label]="t('date')">
              <span class="num">{{ move.date | day }}</span>
            </td>
            <td class="title">
              {{ move.kind }} —
              <bdi>{{ move.name || '—' }}</bdi>
            </td>
            <td class="amount" [attr.data-label]="t('amount')">
              <strong class="num">{{
                currencies.formatInCurrency(
                  move.amount,
                  move.currencyMode || currencies.getBaseCurrency(),
                  true
                )
              }}</strong>
            </td>
            @if (hasNotes()) {
              <td [attr.data-label]="t('notes')" [class.empty]="!move.note">
                <bdi>{{ move.note }}</bdi>
              </td>
            }
          </tr>
        }
      </tbody>
    </table>
  `,
})
export class CashMoveTable {
  readonly moves = input.required<readonly CashMove[]>();
  /** Heads the column of names. */
  readonly about = input.required<string>();
  readonly hasNotes = input(false, { transform: booleanAttribute });

  protected readonly currencies = inject(CurrencyService);
  protected readonly t = injectTexts(cashBookTexts);
}
