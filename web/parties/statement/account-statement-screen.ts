import { Component, computed, inject, signal } from '@angular/core';
import { type PartyKind } from '../../../domain/records/party.ts';
import { type AccountStatement } from '../../../domain/records/statement.ts';
import { StatementService } from '../../api/statement-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { EmptyState } from '../../core/ui/empty-state.ts';
import { Icon } from '../../core/ui/icon.ts';
import { latest } from '../../core/ui/latest.ts';
import { PageHead } from '../../core/ui/page-head.ts';
import { type PeriodChoice, PeriodPicker, accountPeriods } from '../../core/ui/period-picker.ts';
import { periodOf } from '../../core/ui/period.ts';
import { Popover } from '../../core/ui/popover.ts';
import { Spinner } from '../../core/ui/spinner.ts';
import { type Contact } from '../contacts/contact-list.ts';
import { PartyPicker } from './party-picker.ts';
import { StatementPrintService } from './statement-print-service.ts';
import { StatementView } from './statement-view.ts';
import { statementTexts } from './texts.ts';

/** The account of one client or supplier over a period, to be read and printed. */
@Component({
  selector: 'app-account-statement',
  imports: [EmptyState, Icon, PageHead, PartyPicker, PeriodPicker, Popover, Spinner, StatementView],
  templateUrl: './account-statement-screen.html',
  styleUrl: './account-statement-screen.css',
})
export class AccountStatementScreen {
  private readonly service = inject(StatementService);
  private readonly printer = inject(StatementPrintService);
  private readonly newest = latest();
  private readonly newestPrint = latest();

  protected readonly t = injectTexts(statementTexts);
  protected readonly kinds = [
    ['CLIENT', 'client'],
    ['SUPPLIER', 'supplier'],
  ] as const;
  protected readonly choices = accountPeriods;

  protected readonly kind = signal<PartyKind>('CLIENT');
  protected readonly party = signal<Contact | null>(null);
  protected readonly choice = signal<PeriodChoice>('allTime');
  protected readonly period = signal(periodOf('allTime'));
  protected readonly includeCancelled = signal(false);

  protected readonly statement = signal<AccountStatement | null>(null);
  /** The period of the statement shown, not the one that is being chosen. */
  protected readonly isAllTime = signal(true);
  protected readonly isLoading = signal(false);
  protected readonly error = signal('');
  protected readonly isPrintingItems = signal(false);

  private readonly hasPeriod = computed(() => !!this.period().from && !!this.period().to);

  protected switchTo(kind: PartyKind): void {
    if (kind === this.kind()) return;
    this.kind.set(kind);
    this.choose(null);
  }

  /** Starts a new reading. */
  protected choose(party: Contact | null): void {
    this.party.set(party);
    this.includeCancelled.set(false);
    this.statement.set(null);
    this.error.set('');
    this.load();
  }

  protected choosePeriod(choice: PeriodChoice): void {
    this.choice.set(choice);
    if (choice !== 'custom') this.load();
  }

  protected showCancelled(includeCancelled: boolean): void {
    this.includeCancelled.set(includeCancelled);
    this.load();
  }

  protected load(): void {
    const isAllTime = this.choice() === 'allTime';
    this.isLoading.set(!!this.party() && this.hasPeriod());
    this.isPrintingItems.set(false);
    this.newestPrint([]).subscribe();
    this.newest(this.isLoading() ? this.ask() : []).subscribe({
      next: statement => {
        this.statement.set(statement);
        this.isAllTime.set(isAllTime);
        this.error.set('');
        this.isLoading.set(false);
      },
      error: () => {
        this.statement.set(null);
        this.error.set(this.t('errorLoadingStatement'));
        this.isLoading.set(false);
      },
    });
  }

  protected print(): void {
    const statement = this.statement();
    if (statement) void this.printer.print(statement, { allTime: this.isAllTime() });
  }

  protected printWithItems(): void {
    const shown = this.statement();
    if (!shown) return;
    const print = (statement: AccountStatement) => {
      this.isPrintingItems.set(false);
      void this.printer.print(statement, { allTime: this.isAllTime(), showItems: true });
    };
    this.isPrintingItems.set(true);
    this.newestPrint(this.ask({ fullItems: true })).subscribe({
      next: print,
      // The first goods of each document are known.
      error: () => print(shown),
    });
  }

  private ask({ fullItems = false } = {}) {
    const options = { includeCancelled: this.includeCancelled(), fullItems };
    return this.service.get(this.kind(), this.party()!.id, this.period(), options);
  }
}
