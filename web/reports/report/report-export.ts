import { Component, computed, inject, input, output, signal } from '@angular/core';
import { ReportService } from '../../api/report-service.ts';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { currencyLabelText } from '../../core/currency/currency-label.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { TranslationService, injectTexts } from '../../core/i18n/translation-service.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { latest } from '../../core/ui/latest.ts';
import { type Days } from '../../core/ui/period.ts';
import { DocumentDialog } from '../../printing/shared/document-dialog.ts';
import { reportScreenTexts } from './texts.ts';

/** Asks how a report is to be written, and shows it as a PDF. */
@Component({
  selector: 'app-report-export',
  imports: [Dialog, DocumentDialog],
  templateUrl: './report-export.html',
})
export class ReportExport {
  readonly period = input.required<Days>();
  readonly closed = output();

  private readonly service = inject(ReportService);
  private readonly config = inject(ClientConfigService);
  private readonly newest = latest();
  private readonly translation = inject(TranslationService);
  protected readonly currency = inject(CurrencyService);
  protected readonly t = injectTexts(reportScreenTexts);

  protected readonly language = signal(this.translation.language());
  protected readonly view = signal<'base' | 'secondary'>('base');
  protected readonly isBusy = signal(false);
  protected readonly hasFailed = signal(false);
  protected readonly file = signal<Blob | null>(null);

  private readonly base = this.currency.getBaseCurrency();
  private readonly second = this.currency.otherCurrency(this.base) ?? this.base;
  protected readonly rate = computed(() =>
    this.currency.getRateValue().toLocaleString('en-US', { maximumFractionDigits: 3 }),
  );
  protected readonly fileName = computed(() => `report_${this.period().from}_to_${this.period().to}.pdf`);
  protected readonly names = {
    base: currencyLabelText(this.base, this.translation),
    secondary: currencyLabelText(this.second, this.translation),
  };

  protected create(): void {
    const { from, to } = this.period();
    const isBase = this.view() === 'base' || this.second === this.base;
    const rate = isBase ? 1 : this.currency.getRateValue();
    const name = this.config.get().appName || 'Sarvo';
    this.isBusy.set(true);
    this.hasFailed.set(false);
    this.newest(
      this.service.exportPdf({
        startDate: from,
        endDate: to,
        lang: this.language(),
        currency: isBase ? this.base : this.second,
        rate,
        storeName: name,
      }),
    ).subscribe({
      next: file => this.file.set(file),
      error: () => {
        this.hasFailed.set(true);
        this.isBusy.set(false);
      },
    });
  }
}
