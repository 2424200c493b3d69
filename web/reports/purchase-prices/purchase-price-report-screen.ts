import { Component, computed, inject, signal } from '@angular/core';
import { searchKey } from '../../../domain/search-key.ts';
import {
  type PurchasePriceHistoryLine,
  type PurchasePriceReport,
  type PurchasePriceRow,
} from '../../../domain/records/report.ts';
import { ReportService } from '../../api/report-service.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { DateField } from '../../core/ui/date-field.ts';
import { EmptyState } from '../../core/ui/empty-state.ts';
import { Filters } from '../../core/ui/filters.ts';
import { Icon } from '../../core/ui/icon.ts';
import { latest } from '../../core/ui/latest.ts';
import { PageHead } from '../../core/ui/page-head.ts';
import { RowBlock, inBlocks } from '../../core/ui/row-block.ts';
import { SearchBox } from '../../core/ui/search-box.ts';
import { Spinner } from '../../core/ui/spinner.ts';
import { ReceiptPrintService } from '../../printing/shared/receipt-print-service.ts';
import { type PurchasePricePreset, purchasePeriod } from './periods.ts';
import { type ShownPrice, priceTexts } from './price-texts.ts';
import { PurchaseHistory } from './purchase-history.ts';
import { purchasePriceTexts } from './texts.ts';

const presets = [
  ['last30Days', 'last30Days'],
  ['last3Months', 'ppLast3Months'],
  ['last6Months', 'ppLast6Months'],
  ['thisYear', 'thisYear'],
  ['allTime', 'allTime'],
  ['custom', 'customRange'],
] as const;

const noFilter = {
  categoryId: null as number | null,
  supplierId: null as number | null,
  lowStockOnly: false,
  includeNeverBought: false,
};

/** Where each product was bought cheapest, and last: a list to take to the market. */
@Component({
  selector: 'app-purchase-price-report',
  imports: [DateField, EmptyState, Filters, Icon, PageHead, PurchaseHistory, RowBlock, SearchBox, Spinner],
  templateUrl: './purchase-price-report-screen.html',
  styleUrl: './purchase-price-report-screen.css',
})
export class PurchasePriceReportScreen {
  private readonly service = inject(ReportService);
  private readonly printer = inject(ReceiptPrintService);
  private readonly currency = inject(CurrencyService);
  private readonly newest = latest();
  private readonly texts = priceTexts();
  protected readonly t = injectTexts(purchasePriceTexts);

  protected readonly presets = presets;
  protected readonly preset = signal<PurchasePricePreset>('last3Months');
  protected readonly period = signal(purchasePeriod('last3Months'));
  protected readonly filter = signal(noFilter);
  protected readonly search = signal('');
  protected readonly report = signal<PurchasePriceReport | null>(null);
  /** The days that `report` is about: those in the fields may have changed since. */
  private readonly shownPeriod = signal(this.period());
  protected readonly isLoading = signal(false);
  protected readonly hasFailed = signal(false);
  protected readonly isPrinting = signal(false);
  protected readonly expanded = signal<number | null>(null);
  protected known = new Map<number, readonly PurchasePriceHistoryLine[]>();

  protected readonly filters = computed(() => {
    const { categoryId, supplierId, lowStockOnly, includeNeverBought } = this.filter();
    return [categoryId !== null, supplierId !== null, lowStockOnly, includeNeverBought].filter(Boolean)
      .length;
  });
  private readonly searchTexts = computed(() =>
    this.report()?.rows.map(row => searchKey(`${row.productName}\n${row.categoryName ?? ''}`)),
  );
  protected readonly rows = computed(() => {
    const text = searchKey(this.search()).trim();
    const texts = this.searchTexts();
    return this.report()?.rows.filter((_, index) => texts![index]!.includes(text)) ?? [];
  });
  protected readonly blocks = computed(() => inBlocks(this.rows()));
  protected readonly rateNote = computed(() => {
    const report = this.report();
    const mode = this.currency.getModeValue();
    if (!report || mode === report.baseCurrency) return '';
    return this.t('ppRateNote', { rate: this.currency.rateForDisplay(mode).toLocaleString('en-US') });
  });

  constructor() {
    this.load();
  }

  protected applyPreset(preset: PurchasePricePreset): void {
    this.preset.set(preset);
    if (preset !== 'custom') this.load();
  }

  protected move(end: 'from' | 'to', day: string): void {
    this.period.update(period => ({ ...period, [end]: day }));
    const { from, to } = this.period();
    if (from && to && from <= to) this.load();
  }

  protected change(filter: Partial<typeof noFilter>): void {
    this.filter.update(before => ({ ...before, ...filter }));
    this.load();
  }

  protected clear(): void {
    this.search.set('');
    this.change(noFilter);
  }

  protected load(): void {
    const preset = this.preset();
    if (preset !== 'custom') this.period.set(purchasePeriod(preset));
    const period = this.period();
    const { from: startDate, to: endDate } = period;
    if (!startDate || !endDate) return;
    const { includeNeverBought, ...filter } = this.filter();
    this.isLoading.set(true);
    this.hasFailed.set(false);
    this.expanded.set(null);
    this.known = new Map();
    this.newest(
      this.service.getPurchasePrices({ startDate, endDate, ...filter, purchasedOnly: !includeNeverBought }),
    ).subscribe({
      next: report => {
        this.report.set(report);
        this.shownPeriod.set(period);
        this.isLoading.set(false);
      },
      error: () => {
        this.hasFailed.set(true);
        this.isLoading.set(false);
      },
    });
  }

  protected shown(row: PurchasePriceRow): ShownPrice {
    return this.texts.row(row, this.report()!);
  }

  protected toggleHistory(productId: number): void {
    this.expanded.update(open => (open === productId ? null : productId));
  }

  protected async print(): Promise<void> {
    const { from, to } = this.shownPeriod();
    this.isPrinting.set(true);
    try {
      await this.printer.printPurchasePriceSheet({
        periodLabel: `${from} → ${to}`,
        filterCaption: this.filterCaption(),
        rateNote: this.rateNote(),
        showEver: this.report()!.stableBase,
        rows: this.rows().map((row, index) => ({ ...this.shown(row), no: index + 1 })),
      });
    } finally {
      this.isPrinting.set(false);
    }
  }

  private filterCaption(): string {
    const { categories = [], suppliers = [] } = this.report() ?? {};
    const { categoryId, supplierId, lowStockOnly } = this.filter();
    const category = categories.find(({ id }) => id === categoryId);
    const supplier = suppliers.find(({ id }) => id === supplierId);
    const text = this.search().trim();
    return [
      category && this.t('labelled', { label: this.t('category'), value: category.name }),
      supplier && this.t('labelled', { label: this.t('supplier'), value: supplier.name }),
      lowStockOnly && this.t('ppLowStockOnly'),
      text && `"${text}"`,
    ]
      .filter(Boolean)
      .join(' · ');
  }
}
