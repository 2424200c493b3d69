import { Component, inject, input } from '@angular/core';
import { type BalanceSheetLine } from '../../domain/records/accounting.ts';
import { AccountLink } from './account-link.ts';
import { Ledger } from './ledger.ts';

@Component({
  selector: 'app-balance-sheet-section',
  imports: [AccountLink],
  template: `
    <div class="table-box">
      <table class="table plain">
        <tbody>
          <tr class="section">
            <th colspan="3">{{ heading() }}</th>
          </tr>
          @for (line of lines(); track $index) {
            <tr>
              <td class="num">
                <app-account-link [code]="line.code">{{ line.code }}</app-account-link>
              </td>
              <td [class.computed]="line.computed">
                <app-account-link [code]="line.code">{{ ledger.accountName(line) }}</app-account-link>
              </td>
              <td class="amount" [class.loss]="ledger.isLoss(line.balance)">
                <span class="num">{{ ledger.money(line.balance) }}</span>
              </td>
            </tr>
          } @empty {
            <tr>
              <td colspan="3">—</td>
            </tr>
          }
        </tbody>
        <tfoot>
          <tr>
            <th colspan="2">{{ totalLabel() }}</th>
            <td class="amount">
              <span class="num">{{ ledger.money(total()) }}</span>
            </td>
          </tr>
        </tfoot>
      </table>
    </div>
  `,
  styleUrl: './statement.css',
})
export class BalanceSheetSection {
  readonly heading = input.required<string>();
  readonly lines = input.required<readonly BalanceSheetLine[]>();
  readonly totalLabel = input.required<string>();
  readonly total = input.required<number>();
  protected readonly ledger = inject(Ledger);
}
