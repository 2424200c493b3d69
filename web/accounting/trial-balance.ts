import { Component, inject } from '@angular/core';
import { type TrialBalanceLine } from '../../domain/records/accounting.ts';
import { AccountingReportService } from '../api/accounting-report-service.ts';
import { injectTexts } from '../core/i18n/translation-service.ts';
import { ListView } from '../core/ui/list-view.ts';
import { daysOf } from '../core/ui/period.ts';
import { AccountLink } from './account-link.ts';
import { Ledger } from './ledger.ts';
import { ledgerTexts } from './texts.ts';
import { Verdict } from './verdict.ts';

@Component({
  selector: 'app-trial-balance',
  imports: [AccountLink, ListView, Verdict],
  templateUrl: './trial-balance.html',
  styleUrl: './statement.css',
})
export class TrialBalance {
  private readonly service = inject(AccountingReportService);
  protected readonly ledger = inject(Ledger);
  protected readonly t = injectTexts(ledgerTexts);

  protected readonly list = this.ledger.report(
    () => ({ period: this.ledger.period() }),
    ({ period }) => {
      const { from, to } = daysOf(period);
      return this.service.getTrialBalance(from, to);
    },
    'errorTrialBalance',
  );

  protected readonly isIdle = ({ totalDebit, totalCredit }: TrialBalanceLine) => !totalDebit && !totalCredit;
}
