import { Component, type ElementRef, afterNextRender, inject, viewChild } from '@angular/core';
import { CurrencyLabelPipe } from '../../../core/currency/currency-label.ts';
import { CurrencyService } from '../../../core/currency/currency-service.ts';
import { injectTexts } from '../../../core/i18n/translation-service.ts';
import { NumberField } from '../../../core/ui/number-field.ts';
import { CashMovement } from './cash-movement.ts';
import { cashMovementTexts } from './texts.ts';

/** The amount and its currency, ready to be typed. Warnings go between the tags, and so does a button that fills it in. */
@Component({
  selector: 'app-movement-amount',
  imports: [CurrencyLabelPipe, NumberField],
  template: `
    <div class="field">
      <div class="label">
        <label class="required" for="movement-amount">{{ t('amount') }}</label>
        <ng-content select="button" />
      </div>
      <div class="row">
        <input
          #field
          id="movement-amount"
          class="grow"
          placeholder="0.00"
          [attr.aria-invalid]="movement.touched() && !movement.isValid()"
          [appNumber]="movement.amount()"
          (typed)="movement.amount.set($event)"
          (blur)="movement.touched.set(true)"
        />
        @if (currencies.isMultiCurrencyEnabled()) {
          <div class="segments" role="group" [attr.aria-label]="t('currency')">
            @for (code of currencies.getShopCurrencies(); track code) {
              <button
                type="button"
                [attr.aria-pressed]="code === movement.currency()"
                (click)="movement.currency.set(code)"
              >
                {{ code | currencyLabel }}
              </button>
            }
          </div>
        }
      </div>
      @if (movement.touched() && movement.amount() === null) {
        <small class="error">{{ t('fieldRequired') }}</small>
      }
      @if (movement.isForeign() && movement.baseAmount() > 0) {
        <small>
          ≈ <strong class="num">{{ currencies.formatBase(movement.baseAmount()) }}</strong>
          {{ t('savedInBaseCurrency') }}
        </small>
      }
      <ng-content />
    </div>
  `,
  styles: `
    .label {
      display: flex;
      justify-content: space-between;
      font-size: var(--text-sm);
      font-weight: 500;
    }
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
export class AmountField {
  protected readonly movement = inject(CashMovement);
  protected readonly currencies = inject(CurrencyService);
  protected readonly t = injectTexts(cashMovementTexts);
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  constructor() {
    afterNextRender(() => this.field().nativeElement.focus());
  }
}
