import { Component, DestroyRef, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import { Icon } from '../../../core/ui/icon.ts';
import { type Product } from '../../../../domain/records/product.ts';
import { CurrencyService } from '../../../core/currency/currency-service.ts';
import { errorText } from '../../../core/http/api-error.ts';
import { LastingKey } from '../../../core/http/request-key.ts';
import { TranslationService, injectTexts } from '../../../core/i18n/translation-service.ts';
import { CheckedForm } from '../../../core/ui/checked-form.ts';
import { FieldProblem } from '../../../core/ui/field-problem.ts';
import { Dialog } from '../../../core/ui/dialog.ts';
import { EmptyState } from '../../../core/ui/empty-state.ts';
import { UnitLabelPipe } from '../../../core/ui/unit-label.ts';
import { NumberField } from '../../../core/ui/number-field.ts';
import { Sending } from '../../../core/http/sending.ts';
import { StockAdjustmentService } from '../../shared/stock-adjustment-service.ts';
import { stockAfter } from '../stock-changes.ts';
import { productsTexts } from '../texts.ts';

const LEAST = 0.001;
const SUCCESS_SHOWN_FOR = 1800;

/** Writes off goods that are damaged or spoiled. */
@Component({
  selector: 'app-wastage-modal',
  imports: [CheckedForm, Dialog, EmptyState, FieldProblem, Icon, NumberField, UnitLabelPipe],
  templateUrl: './spoilage-dialog.html',
  styleUrl: './facts.css',
})
export class SpoilageDialog {
  readonly product =
    input.required<
      Pick<Product, 'id' | 'name' | 'baseUnit' | 'quantityInStock' | 'costPrice' | 'pricingCurrency'>
    >();
  /** Carries what is left in stock. */
  readonly saved = output<number>();
  readonly closed = output();

  private readonly service = inject(StockAdjustmentService);
  private readonly translation = inject(TranslationService);
  private readonly currency = inject(CurrencyService);
  private readonly key = new LastingKey();

  protected readonly t = injectTexts(productsTexts);
  protected readonly step = signal<'form' | 'confirm' | 'done'>('form');
  protected readonly quantity = signal<number | null>(null);
  protected readonly notes = signal('');
  protected readonly sending = new Sending();

  /** What was there when the dialog opened: the owner's product changes with the write-off. */
  protected readonly stock = linkedSignal<number, number>({
    source: () => this.product().id,
    computation: () => this.product().quantityInStock,
  });
  protected readonly problem = computed(() => {
    const quantity = this.quantity() ?? 0;
    if (quantity < LEAST) return this.t('quantityMustBePositive');
    const unit = this.translation.unitLabel(this.product().baseUnit);
    return quantity > this.stock() ? `${this.t('exceedsAvailableStock')} (${this.stock()} ${unit})` : '';
  });
  protected readonly left = computed(() =>
    stockAfter({ quantityInStock: this.stock(), costPrice: 0 }, -(this.quantity() ?? 0)),
  );
  protected readonly loss = computed(() => {
    const { costPrice, pricingCurrency } = this.product();
    return this.currency.formatProductPrice((this.quantity() ?? 0) * costPrice, pricingCurrency);
  });

  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.timer));
  }

  protected submit(): void {
    this.sending.error.set('');
    this.step.set('confirm');
  }

  protected save(): void {
    const request = {
      productId: this.product().id,
      quantityChange: -this.quantity()!,
      reason: 'DAMAGED',
      note: this.notes().trim() || undefined,
      currencyRate: this.currency.getRateValue(),
    } as const;
    this.sending.send(
      this.service.createAdjustment(request, { idempotencyKey: this.key.of(request) }),
      () => {
        this.step.set('done');
        this.saved.emit(this.left());
        this.timer = setTimeout(() => this.closed.emit(), SUCCESS_SHOWN_FOR);
      },
      error => {
        this.step.set('form');
        return errorText(error, this.t('errorRecordingSpoilage'));
      },
    );
  }
}
