import { Component, computed, inject, input } from '@angular/core';
import { type BulkPricePreview } from '../../../domain/records/bulk-price.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Icon } from '../../core/ui/icon.ts';
import { UnitLabelPipe } from '../../core/ui/unit-label.ts';
import { countFirstPrices, groupSkips, sampleRows } from './preview.ts';
import { bulkPriceTexts } from './texts.ts';

/** How many prices a rule would change, a few of them, and what it leaves out. */
@Component({
  selector: 'app-bulk-price-preview',
  imports: [Icon, UnitLabelPipe],
  templateUrl: './preview-summary.html',
  styleUrl: './preview-summary.css',
})
export class PreviewSummary {
  readonly preview = input.required<BulkPricePreview>();

  private readonly currency = inject(CurrencyService);

  protected readonly t = injectTexts(bulkPriceTexts);
  protected readonly samples = computed(() => sampleRows(this.preview()));
  protected readonly firstPrices = computed(() => countFirstPrices(this.preview()));
  protected readonly skips = computed(() => groupSkips(this.preview().skipped));

  protected money(amount: number, code: string | null): string {
    return this.currency.formatInCurrency(amount, code ?? this.currency.getBaseCurrency());
  }
}
