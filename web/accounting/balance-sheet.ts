import { Component, inject } from '@angular/core';
import { AccountingReportService } from '../api/accounting-report-service.ts';
import { injectTexts } from '../core/i18n/translation-service.ts';
import { ListView } from '../core/ui/list-view.ts';
import { BalanceSheetSection } from './balance-sheet-section.ts';
import { Ledger } from './ledger.ts';
import { ledgerTexts } from './texts.ts';
import { Verdict } from './verdict.ts';

@Component({
  selector: 'app-balance-sheet',
  imports: [BalanceSheetSection, ListView, Verdict],
  template: `
    <app-list [of]="list">
      @for (sheet of list.rows(); track $index) {
        <div class="statement">
          <dl class="figures">
            <div>
              <dt>{{ t('accTotalAssets') }}</dt>
              <dd class="num">{{ ledger.money(sheet.totalAssets) }}</dd>
            </div>
            <div>
              <dt>{{ t('accTotalLiabilities') }}</dt>
              <dd class="num">{{ ledger.money(sheet.totalLiabilities) }}</dd>
            </div>
            <div>
              <dt>{{ t('accTotalEquity') }}</dt>
              <dd class="num">{{ ledger.money(sheet.totalEquity) }}</dd>
            </div>
          </dl>
          <app-verdict
            [good]="sheet.balanced"
            [text]="t(sheet.balanced ? 'accBsBalanced' : 'accBsNotBalanced')"
          />
          <div class="sides">
            <app-balance-sheet-section
              [heading]="t('accAssets')"
              [lines]="sheet.assets"
              [totalLabel]="t('accTotalAssets')"
              [total]="sheet.totalAssets"
            />
            <div>
              <app-balance-sheet-section
                [heading]="t('accLiabilities')"
                [lines]="sheet.liabilities"
                [totalLabel]="t('accTotalLiabilities')"
                [total]="sheet.totalLiabilities"
              />
              <app-balance-sheet-section
                [heading]="t('accEquity')"
                [lines]="sheet.equity"
                [totalLabel]="t('accTotalEquity')"
                [total]="sheet.totalEquity"
              />
            </div>
          </div>
        </div>
      }
    </app-list>
  `,
  styleUrl: './statement.css',
})
export class BalanceSheet {
  private readonly service = inject(AccountingReportService);
  protected readonly ledger = inject(Ledger);
  protected readonly t = injectTexts(ledgerTexts);

  protected readonly list = this.ledger.report(
    () => ({ asOf: this.ledger.asOf() }),
    ({ asOf }) => this.service.getBalanceSheet(asOf),
    'errorBalanceSheet',
  );
}
