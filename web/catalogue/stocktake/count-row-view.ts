import { Component, computed, inject, input, output } from '@angular/core';
import { BASE_ENTRY } from '../../../domain/stocktake.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { CostOnly } from '../../core/session/cost-only.ts';
import { NumberField } from '../../core/ui/number-field.ts';
import { UnitLabelPipe } from '../../core/ui/unit-label.ts';
import { CategoryNamePipe } from '../shared/category-name.ts';
import { changeText, quantityText } from '../shared/quantity-text.ts';
import { quantityOf } from './count-keeper.ts';
import { type CountRow, isImpossible } from './count-row.ts';
import { stocktakeTexts } from './texts.ts';

/** One product of a count. */
@Component({
  selector: 'tr[appCountRow]',
  imports: [CategoryNamePipe, CostOnly, NumberField, UnitLabelPipe],
  templateUrl: './count-row-view.html',
  styleUrl: './count-row-view.css',
  host: { '[class.changed]': 'row().difference() !== 0' },
})
export class CountRowView {
  readonly row = input.required<CountRow>({ alias: 'appCountRow' });
  readonly revealed = input.required<boolean>();
  readonly counted = output<{ key: string; quantity: number | null }>();
  readonly settled = output<'mine' | 'theirs'>();
  /** Enter: the next product. */
  readonly entered = output();

  protected readonly currency = inject(CurrencyService);
  protected readonly t = injectTexts(stocktakeTexts);
  protected readonly quantityText = quantityText;
  protected readonly changeText = changeText;
  protected readonly isImpossible = isImpossible;
  /** One for each packaging, then one for base units. */
  protected readonly fields = computed(() => [
    ...this.row().packagings.map(({ packagingId, name, conversionFactor }) => ({
      key: String(packagingId),
      unit: name,
      factor: conversionFactor,
    })),
    { key: BASE_ENTRY, unit: this.row().baseUnit, factor: null },
  ]);
  protected readonly theirs = computed(() => quantityOf(this.row(), this.row().saved()));

  protected placeholder(factor: number | null): string {
    if (factor !== null) return '';
    return this.revealed() && !this.row().packagings.length ? quantityText(this.row().systemQty) : '0';
  }
}
