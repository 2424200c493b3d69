import { Component, type OnInit, computed, inject, input, output, signal } from '@angular/core';
import { type Observable } from 'rxjs';
import { round6 } from '../../../../domain/money.ts';
import { type CorrectOpeningStockRequest, type Product } from '../../../../domain/records/product.ts';
import {
  type OpeningCorrectionRejectReason,
  type OpeningStockCorrectionRequest,
} from '../../../../domain/records/stock.ts';
import { ProductService } from '../../../api/product-service.ts';
import { StockAdjustmentService } from '../../../api/stock-adjustment-service.ts';
import { CurrencyService } from '../../../core/currency/currency-service.ts';
import { ApiError } from '../../../core/http/api-error.ts';
import { Edit } from '../../../core/http/edit.ts';
import { Sending } from '../../../core/http/sending.ts';
import { injectTexts } from '../../../core/i18n/translation-service.ts';
import { CheckedForm } from '../../../core/ui/checked-form.ts';
import { DateField } from '../../../core/ui/date-field.ts';
import { Dialog } from '../../../core/ui/dialog.ts';
import { FieldProblem } from '../../../core/ui/field-problem.ts';
import { NumberField } from '../../../core/ui/number-field.ts';
import { UnitLabelPipe } from '../../../core/ui/unit-label.ts';
import { type OpeningRecord, impliedOpening, openingRecord, rewritableUnit } from '../stock-changes.ts';
import { productsTexts } from '../texts.ts';
import { ProductSummary } from './product-summary.ts';

const refusals = {
  NO_OPENING_STOCK: 'correctOpeningQuantityNoOpeningStock',
  NO_CHANGE: 'correctOpeningQuantityNoChange',
  NEGATIVE_IMPLIED_OPENING: 'correctOpeningQuantityNegativeImplied',
  NO_COST_BASIS: 'correctOpeningQuantityNoCost',
} as const satisfies Record<OpeningCorrectionRejectReason, keyof typeof productsTexts>;

/** Puts right an opening quantity that was entered wrong, by what was counted. That is neither profit nor loss. */
@Component({
  selector: 'app-correct-opening',
  imports: [CheckedForm, DateField, Dialog, FieldProblem, NumberField, ProductSummary, UnitLabelPipe],
  templateUrl: './opening-dialog.html',
  styleUrl: './facts.css',
})
export class OpeningDialog implements OnInit {
  readonly product = input.required<Product>();
  readonly saved = output();
  readonly closed = output();

  private readonly products = inject(ProductService);
  private readonly adjustments = inject(StockAdjustmentService);
  private readonly currency = inject(CurrencyService);
  private readonly countEdit = computed(
    () =>
      new Edit(this.product(), (product: Product) => this.countOf(product), [
        { fields: ['countedQuantity'], label: this.t('stock') },
      ]),
  );
  private readonly edit = computed(
    () =>
      new Edit(this.product(), (product: Product) => this.openingOf(product), [
        { fields: ['openingQuantity', 'openingPackagingIndex'], label: this.t('stock') },
      ]),
  );

  protected readonly t = injectTexts(productsTexts);
  /** Null until it is read. */
  protected readonly record = signal<OpeningRecord | null>(null);
  protected readonly counted = signal<number | null>(null);
  /** Empty while the stored one is right. */
  protected readonly expiryDate = signal('');
  protected readonly note = signal('');
  protected readonly sending = new Sending();

  /**
   * The index of the unit in which the opening entry is rewritten. -1 if that is no longer possible: then a movement
   * corrects the stock, which can have a note.
   */
  protected readonly unit = computed(() => rewritableUnit(this.product()));
  /** Without an opening entry there is nothing to correct. */
  protected readonly isBlocked = computed(
    () => !this.product().openingStockCorrectable && this.record()?.entered === null,
  );
  protected readonly difference = computed(() => {
    const counted = this.counted();
    return counted === null ? 0 : round6(counted - this.product().quantityInStock);
  });
  protected readonly implied = computed(() => {
    const record = this.record();
    return record && this.difference() ? impliedOpening(record, this.difference()) : null;
  });

  ngOnInit(): void {
    this.adjustments.getHistory(this.product().id).subscribe({
      next: movements => {
        this.record.set(openingRecord(movements));
        if (this.isBlocked()) this.sending.error.set(this.t('correctOpeningQuantityNoOpeningStock'));
      },
      // The count can be sent all the same: the backend knows what may be corrected.
      error: () => {},
    });
  }

  protected apply(): void {
    if (this.isBlocked()) return;
    this.sending.send(
      this.correction(this.counted()!),
      () => this.saved.emit(),
      error => this.explain(error),
    );
  }

  private correction(countedQuantity: number): Observable<unknown> {
    const { id } = this.product();
    if (this.unit() < 0) {
      const note = this.note().trim() || undefined;
      const count = { ...this.countOf(this.product()), countedQuantity };
      const typed = { ...count, expiryDate: this.expiryDate() || undefined, note };
      return this.adjustments.createOpeningStockCorrection(this.countEdit(), typed);
    }
    const typed = { ...this.openingOf(this.product()), openingQuantity: countedQuantity };
    return this.products.correctOpeningStock(id, this.edit(), typed);
  }

  private countOf({ id: productId, quantityInStock }: Product): OpeningStockCorrectionRequest {
    return { productId, countedQuantity: quantityInStock, ...this.currency.sharedRate() };
  }

  private openingOf(product: Product): CorrectOpeningStockRequest {
    return {
      costPrice: product.costPrice,
      openingQuantity: product.quantityInStock,
      openingPackagingIndex: rewritableUnit(product),
      ...this.currency.sharedRate(),
    };
  }

  private explain(error: unknown): string {
    if (!(error instanceof ApiError)) return this.t('failedToUpdateStock');
    if (error.status === 409) return this.t('correctOpeningQuantityNowHasActivity');
    const { reason, onHand, impliedOpening, openingQuantity } = error.body;
    const refusal = refusals[reason as OpeningCorrectionRejectReason];
    if (error.code !== 'OPENING_STOCK_CORRECTION_REJECTED' || !refusal) return this.t('failedToUpdateStock');
    return this.t(refusal, {
      onHand: String(onHand ?? ''),
      implied: String(impliedOpening ?? ''),
      opening: String(openingQuantity ?? ''),
    });
  }
}
