import { DecimalPipe } from '@angular/common';
import { Component, type OnInit, computed, inject, input, output, signal } from '@angular/core';
import { type CategoryRevenueRow } from '../../../domain/records/report.ts';
import { ReportService } from '../../api/report-service.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { CostOnly } from '../../core/session/cost-only.ts';
import { PermissionsService } from '../../core/session/permissions-service.ts';
import { DayPipe } from '../../core/ui/day.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { EmptyState } from '../../core/ui/empty-state.ts';
import { GoodsNamePipe } from '../../core/ui/goods-name.ts';
import { Icon } from '../../core/ui/icon.ts';
import { ListView } from '../../core/ui/list-view.ts';
import { type Days } from '../../core/ui/period.ts';
import { RowBlock, inBlocks } from '../../core/ui/row-block.ts';
import { ServerList } from '../../core/ui/server-list.ts';
import { type CategorySortKey, marginOf, shareOf, sorted, totalsOf } from './category-products.ts';
import { categoryLabel } from '../shared/category-label.ts';
import { reportScreenTexts } from './texts.ts';

const sorts = [
  ['revenue', 'revenue'],
  ['qty', 'quantity'],
  ['profit', 'grossProfit'],
  ['margin', 'profitMargin'],
] as const;

/** What was sold of a category. */
@Component({
  selector: 'app-category-products',
  imports: [CostOnly, DayPipe, DecimalPipe, Dialog, EmptyState, GoodsNamePipe, Icon, ListView, RowBlock],
  templateUrl: './category-products-dialog.html',
  styles: '.row { flex-wrap: wrap; } .num.danger { color: var(--danger); } small { display: block; }',
})
export class CategoryProductsDialog implements OnInit {
  readonly category = input.required<CategoryRevenueRow>();
  readonly period = input.required<Days>();
  readonly closed = output();

  private readonly service = inject(ReportService);
  protected readonly currency = inject(CurrencyService);
  protected readonly t = injectTexts(reportScreenTexts);
  private readonly permissions = inject(PermissionsService);
  protected readonly sorts = computed(() => (this.permissions.seesCosts() ? sorts : sorts.slice(0, 2)));
  protected readonly sort = signal<CategorySortKey>('revenue');
  protected readonly list = new ServerList({
    query: {},
    load: () => this.ask(),
    explain: () => this.t('errorLoadingReport'),
  });

  protected readonly name = computed(() =>
    categoryLabel(this.category().categoryName, this.t('uncategorized')),
  );
  protected readonly totals = computed(() => totalsOf(this.list.rows()));
  protected readonly blocks = computed(() =>
    inBlocks(
      sorted(this.list.rows(), this.sort()).map((product, index) => ({
        ...product,
        rank: index + 1,
        share: percent(shareOf(product, this.category()), 0),
        margin: marginOf(product),
        marginText: percent(marginOf(product), 1),
      })),
    ),
  );
  protected readonly percent = percent;

  ngOnInit(): void {
    this.list.load();
  }

  private ask() {
    const { from, to } = this.period();
    const displayCurrency = this.currency.getModeValue();
    return this.service.getCategoryProducts({
      startDate: from,
      endDate: to,
      categoryId: this.category().categoryId,
      displayCurrency,
      todaysRate: this.currency.rateForDisplay(displayCurrency),
    });
  }
}

const percent = (value: number, least: 0 | 1): string =>
  `${value.toLocaleString('en-US', { minimumFractionDigits: least, maximumFractionDigits: 1 })}%`;
