import { Component, inject } from '@angular/core';
import { AccountingReportService } from '../api/accounting-report-service.ts';
import { injectTexts } from '../core/i18n/translation-service.ts';
import { ListView } from '../core/ui/list-view.ts';
import { daysOf } from '../core/ui/period.ts';
import { Ledger } from './ledger.ts';
import { ledgerTexts } from './texts.ts';

@Component({
  selector: 'app-profit-and-loss',
  imports: [ListView],
  templateUrl: './profit-and-loss.html',
  styleUrl: './statement.css',
})
export class ProfitAndLoss {
  private readonly service = inject(AccountingReportService);
  protected readonly ledger = inject(Ledger);
  protected readonly t = injectTexts(ledgerTexts);

  protected readonly list = this.ledger.report(
    () => ({ period: this.ledger.period() }),
    ({ period }) => {
      const { from, to } = daysOf(period);
      return this.service.getProfitAndLoss(from, to);
    },
    'errorPnl',
  );

  protected margin(percent: number | null): string {
    if (percent === null) return '';
    const decimals = { minimumFractionDigits: 1, maximumFractionDigits: 1 };
    return `${percent.toLocaleString('en-US', decimals)}%`;
  }
}
