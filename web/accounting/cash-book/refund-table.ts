import { Component, inject, input } from '@angular/core';
import { type CashRefund } from '../../../domain/records/party.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { DayPipe } from '../../core/ui/day.ts';
import { refundAmount } from './book.ts';
import { cashBookTexts } from './texts.ts';

/** Balances that were handed out or taken back in cash. */
@Component({
  selector: 'app-refund-table',
  imports: [DayPipe],
  template: `
    <table class="table">
      <thead>
        <tr>
          <th>{{ t('date') }}</th>
          <th>{{ t('cashBookRefundParty') }}</th>
          <th class="amount">{{ t('amount') }}</th>
          <th>{{ t('notes') }}</th>
        </tr>
      </thead>
      <tbody>
        @for (refund of refunds(); track $index) {
          <tr>
            <td [attr.data-label]="t('date')">
              <span class="num">{{ refund.effectiveDate | day }}</span>
            </td>
            <td class="title">
              {{ t(refund.party === 'CLIENT' ? 'client' : 'supplier') }} —
              <bdi>{{ refund.partyName || '—' }}</bdi>
            </td>
            <td class="amount" [attr.data-label]="t('amount')">
              <strong class="num">{{
                currencies.formatInCurrency(
                  amountOf(refund),
                  refund.currencyMode || currencies.getBaseCurrency()
                )
              }}</strong>
            </td>
            <td [attr.data-label]="t('notes')" [class.empty]="!refund.note">
              <bdi>{{ refund.note }}</bdi>
            </td>
          </tr>
        }
      </tbody>
    </table>
  `,
})
export class RefundTable {
  readonly refunds = input.required<readonly CashRefund[]>();

  protected readonly currencies = inject(CurrencyService);
  protected readonly t = injectTexts(cashBookTexts);
  protected readonly amountOf = refundAmount;
}
