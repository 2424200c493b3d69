import { Component, computed, inject, signal } from '@angular/core';
import { isoDate } from '../../../domain/business-day.ts';
import {
  type Expense,
  type ExpenseSummary,
  builtInExpenseCategories,
  isPersonalExpenseCategory,
} from '../../../domain/records/expense.ts';
import { ExpenseService } from '../../api/expense-service.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { errorText } from '../../core/http/api-error.ts';
import { Sending } from '../../core/http/sending.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { shopToday } from '../../core/shop/shop-day.ts';
import { Confirm } from '../../core/ui/confirm.ts';
import { EmptyState } from '../../core/ui/empty-state.ts';
import { Filters } from '../../core/ui/filters.ts';
import { Icon } from '../../core/ui/icon.ts';
import { latest } from '../../core/ui/latest.ts';
import { ListView } from '../../core/ui/list-view.ts';
import { PageHead } from '../../core/ui/page-head.ts';
import { PeriodPicker } from '../../core/ui/period-picker.ts';
import { type Period } from '../../core/ui/period.ts';
import { SearchBox } from '../../core/ui/search-box.ts';
import { ServerList } from '../../core/ui/server-list.ts';
import { ExpenseCategoryService } from './expense-category-service.ts';
import { ExpenseIcon } from './expense-icon.ts';
import { ExpensePanel } from './expense-panel.ts';
import { ExpenseTable } from './expense-table.ts';
import { totalsText } from './expense-totals.ts';
import { expenseTexts } from './texts.ts';

const PAGE_SIZE = 25;

/** What the shop spent: found, summed, recorded and put right. */
@Component({
  selector: 'app-expenses',
  imports: [
    EmptyState,
    ExpenseIcon,
    ExpensePanel,
    ExpenseTable,
    Filters,
    Icon,
    ListView,
    PageHead,
    PeriodPicker,
    SearchBox,
  ],
  templateUrl: './expenses-screen.html',
  styleUrl: './expenses-screen.css',
})
export class ExpensesScreen {
  private readonly service = inject(ExpenseService);
  private readonly confirm = inject(Confirm);
  private readonly newestSummary = latest();
  protected readonly categories = inject(ExpenseCategoryService);
  protected readonly currencies = inject(CurrencyService);
  protected readonly t = injectTexts(expenseTexts);

  protected readonly list = new ServerList({
    query: { search: '', category: '', ...datesOf(thisYear()), page: 0 },
    load: query => this.service.getAll({ ...query, search: query.search.trim(), size: PAGE_SIZE }),
    explain: () => this.t('errorLoadingData'),
  });
  protected readonly period = computed((): Period => {
    const { startDate: from, endDate: to } = this.list.query();
    return { from, to };
  });
  /** Of the whole period, whatever else narrows the list. */
  protected readonly summary = signal<ExpenseSummary | null>(null);
  protected readonly activeFilters = computed(() => {
    const { search, category } = this.list.query();
    const usual = thisYear();
    const isOtherPeriod = this.period().from !== usual.from || this.period().to !== usual.to;
    return [search.trim(), category, isOtherPeriod].filter(Boolean).length;
  });
  protected readonly operating = computed(() => {
    const offered = this.categories.operatingCategories();
    const spent = this.summary()?.breakdown.map(({ category }) => category) ?? [];
    const others = spent.filter(name => !isPersonalExpenseCategory(name) && name !== 'PurchaseCost');
    return [...new Set([...offered, ...others])];
  });
  protected readonly personal = builtInExpenseCategories.filter(isPersonalExpenseCategory);

  protected readonly panel = signal<{ expense: Expense | null } | null>(null);
  protected readonly cancelling = new Sending();

  constructor() {
    this.categories.load();
    this.list.load();
    this.loadSummary();
  }

  protected move(period: Period): void {
    this.list.change(datesOf(period));
    this.loadSummary();
  }

  protected clear(): void {
    this.list.change({ search: '', category: '', ...datesOf(thisYear()) });
    this.loadSummary();
  }

  protected reload(): void {
    this.list.turnTo(0);
    this.loadSummary();
  }

  protected async cancel({ id }: Expense): Promise<void> {
    const question = { title: this.t('cancelExpense'), text: this.t('cancelExpenseConfirm') };
    const answers = { action: this.t('cancelExpense'), cancel: this.t('back'), danger: true };
    if (!(await this.confirm.ask({ ...question, ...answers }))) return;
    this.cancelling.send(
      this.service.cancel(id),
      cancelled => {
        this.list.update(row => (row.id === id ? cancelled : row));
        this.loadSummary();
      },
      error => errorText(error, this.t('expenseCancelFailed')),
    );
  }

  protected totals(totals: Parameters<typeof totalsText>[0]): string {
    return totalsText(totals, this.currencies);
  }

  /** Without an answer there are no sums: the last ones may be of other days. */
  private loadSummary(): void {
    const { startDate, endDate } = this.list.query();
    this.newestSummary(this.service.getSummary({ startDate, endDate })).subscribe({
      next: summary => this.summary.set(summary),
      error: () => this.summary.set(null),
    });
  }
}

/** From January to the end of this month. */
function thisYear(): Period {
  const [year, month] = shopToday().split('-').map(Number) as [number, number];
  return { from: `${year}-01-01`, to: isoDate(new Date(year, month, 0)) };
}

const datesOf = ({ from, to }: Period) => ({ startDate: from, endDate: to });
