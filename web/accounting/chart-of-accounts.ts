import { Component, computed, inject } from '@angular/core';
import { type ChartAccount } from '../../domain/records/accounting.ts';
import { AccountingReportService } from '../api/accounting-report-service.ts';
import { injectTexts } from '../core/i18n/translation-service.ts';
import { DayPipe } from '../core/ui/day.ts';
import { Icon } from '../core/ui/icon.ts';
import { ListView } from '../core/ui/list-view.ts';
import { ScrollArea } from '../core/ui/scroll-area.ts';
import { AccountLink } from './account-link.ts';
import { chartGroups } from './chart-tree.ts';
import { Ledger } from './ledger.ts';
import { ledgerTexts } from './texts.ts';

/** Every account with its balance, also those at 0. */
@Component({
  selector: 'app-chart-of-accounts',
  imports: [AccountLink, DayPipe, Icon, ListView, ScrollArea],
  templateUrl: './chart-of-accounts.html',
  styleUrls: ['./statement.css', './chart-of-accounts.css'],
})
export class ChartOfAccounts {
  private readonly service = inject(AccountingReportService);
  protected readonly ledger = inject(Ledger);
  protected readonly t = injectTexts(ledgerTexts);

  protected readonly list = this.ledger.report(
    () => ({}),
    () => this.service.getChartOfAccounts(),
    'errorChart',
  );
  protected readonly groups = computed(() =>
    chartGroups(this.list.rows()[0]?.accounts ?? [], this.ledger.collapsed()),
  );

  protected kindOf({ parentCode, synthetic }: ChartAccount): string {
    if (parentCode === null) return this.t('accCoaParentAccount');
    return this.t(synthetic ? 'accCoaComputedAccount' : 'accCoaPostingAccount');
  }
}
