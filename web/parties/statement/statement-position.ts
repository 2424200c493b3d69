import { Component, computed, inject, input } from '@angular/core';
import { type AccountStatement } from '../../../domain/records/statement.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Icon } from '../../core/ui/icon.ts';
import { oldestOf, termsOf } from './statement-figures.ts';
import { StatementPrintService, isSupplier } from './statement-print-service.ts';
import { statementTexts } from './texts.ts';

/** What is owed today, and which invoices it comes from. */
@Component({
  selector: 'app-statement-position',
  imports: [Icon],
  template: `
    <dl class="figures">
      <div>
        <dt>{{ balanceLabel() }}</dt>
        <dd class="num" [class]="tone()">{{ money(position().balance) }}</dd>
      </div>
      <div>
        <dt>{{ t('stmtKpiOldest') }}</dt>
        @if (oldest(); as invoice) {
          <dd class="num">{{ money(invoice.remaining) }}</dd>
          <dd>
            {{ wording.docRef(invoice.label, supplier()) }} · {{ t('stmtDaysValue', { n: invoice.ageDays }) }}
          </dd>
        } @else {
          <dd>—</dd>
        }
      </div>
      <div>
        <dt>{{ t('stmtKpiOpenInvoices') }}</dt>
        <dd class="num">{{ money(position().openInvoicesRemaining) }}</dd>
        <dd>{{ t('stmtKpiOpenCount', { n: statement().openInvoices.length }) }}</dd>
      </div>
      <div>
        <dt>{{ t('stmtKpiUnlinked') }}</dt>
        <dd class="num">{{ money(position().unlinkedPayments) }}</dd>
      </div>
      @if (daysToPay() !== null) {
        <div>
          <dt>{{ t('stmtKpiAvgDays') }}</dt>
          <dd>{{ t('stmtDaysValue', { n: daysToPay()! }) }}</dd>
        </div>
      }
    </dl>

    @if (!position().identityHolds) {
      <p class="banner danger" role="alert"><svg icon="triangleAlert"></svg>{{ t('stmtIdentityBroken') }}</p>
    } @else if (differs()) {
      <section class="card">
        <h3>{{ t('stmtWhyTitle') }}</h3>
        <dl class="details">
          @for (term of terms(); track term[0]) {
            <div>
              <dt>{{ t(term[0]) }}</dt>
              <dd class="num">{{ money(term[1]) }}</dd>
            </div>
          }
          <div>
            <dt>= {{ balanceLabel() }}</dt>
            <dd class="num" [class]="tone()">{{ money(position().balance) }}</dd>
          </div>
        </dl>
      </section>
    }
    @if (ledgerNote(); as note) {
      <p class="banner warning">{{ note }}</p>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-3);
    }
    .card {
      max-inline-size: 40rem;
    }
  `,
})
export class StatementPositionView {
  readonly statement = input.required<AccountStatement>();

  private readonly currencies = inject(CurrencyService);
  protected readonly wording = inject(StatementPrintService);
  protected readonly t = injectTexts(statementTexts);

  protected readonly position = computed(() => this.statement().position);
  protected readonly supplier = computed(() => isSupplier(this.statement()));
  protected readonly oldest = computed(() =>
    oldestOf(this.statement().openInvoices.filter(({ remaining }) => !this.isZero(remaining))),
  );
  protected readonly balanceLabel = computed(() =>
    this.t(this.supplier() ? 'stmtPosBalanceSupplier' : 'stmtPosBalance'),
  );
  protected readonly tone = computed(() => this.wording.toneOf(this.statement(), this.position().balance));
  protected readonly terms = computed(() => termsOf(this.position(), amount => this.isZero(amount)));
  protected readonly differs = computed(() => {
    const { openInvoicesRemaining, balance } = this.position();
    return !this.isZero(openInvoicesRemaining - balance);
  });
  protected readonly daysToPay = computed(() => {
    const days = this.statement().summary.avgDaysToPay;
    return days === undefined ? null : Math.round(days * 10) / 10;
  });

  protected readonly ledgerNote = computed(() => {
    const { ledgerDifference, ledgerBalance } = this.statement().header;
    if (ledgerDifference === undefined) return '';
    const money = (amount = 0) => this.currencies.ltr(this.currencies.format(amount));
    return this.t('stmtLedgerDiffNote', {
      diff: money(Math.abs(ledgerDifference)),
      ledger: money(ledgerBalance),
    });
  });

  protected readonly money = (amount: number): string => this.wording.money(this.statement(), amount);

  private isZero(amount: number): boolean {
    return !this.wording.signOf(this.statement(), amount);
  }
}
