import { Component, inject, input, output, signal } from '@angular/core';
import { CurrencyLabelPipe } from '../../../core/currency/currency-label.ts';
import { CurrencyService } from '../../../core/currency/currency-service.ts';
import { injectTexts } from '../../../core/i18n/translation-service.ts';
import { NumberField } from '../../../core/ui/number-field.ts';
import { SMALLEST_AMOUNT } from './exchange-draft.ts';
import { PointForComma } from './point-for-comma.ts';

/** The cash that leaves the drawer, or that comes in. What is to be said about it goes between the tags. */
@Component({
  selector: 'app-exchange-side',
  imports: [CurrencyLabelPipe, NumberField, PointForComma],
  template: `
    <div class="field">
      <label class="required" [for]="name()">{{ heading() }}</label>
      <div class="row">
        <input
          appPointForComma
          class="grow"
          placeholder="0.00"
          [id]="name()"
          [attr.data-focus]="name() === 'exchange-from' ? '' : null"
          [attr.aria-invalid]="touched() && !isValid()"
          [appNumber]="amount()"
          (typed)="amountTyped.emit($event)"
          (blur)="touched.set(true)"
        />
        <div class="segments" role="group" [attr.aria-label]="t('currency')">
          @for (code of currencies.getShopCurrencies(); track code) {
            <button
              type="button"
              [attr.aria-pressed]="code === currency()"
              (click)="currencyChosen.emit(code)"
            >
              {{ code | currencyLabel }}
            </button>
          }
        </div>
      </div>
      <small>{{ hint() }}</small>
      <ng-content />
    </div>
  `,
  styles: `
    .row {
      flex-wrap: wrap;
    }
    input {
      min-inline-size: 10rem;
      min-block-size: 3.25rem;
      font-size: 1.5rem;
      font-weight: 600;
    }
  `,
})
export class ExchangeSide {
  readonly name = input.required<string>();
  readonly heading = input.required<string>();
  readonly hint = input.required<string>();
  readonly amount = input.required<number | null>();
  readonly currency = input.required<string>();
  readonly amountTyped = output<number | null>();
  readonly currencyChosen = output<string>();

  protected readonly currencies = inject(CurrencyService);
  protected readonly t = injectTexts();
  protected readonly touched = signal(false);
  protected readonly isValid = () => (this.amount() ?? 0) >= SMALLEST_AMOUNT;
}
