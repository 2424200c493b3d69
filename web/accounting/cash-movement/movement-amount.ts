import { Component, inject } from '@angular/core';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { AmountField } from '../../core/recording/amount-field.ts';
import { CashMovement } from './cash-movement.ts';
import { cashMovementTexts } from './texts.ts';

/** The amount that moves, and what it is in the base currency. Takes what `AmountField` takes between its tags. */
@Component({
  selector: 'app-movement-amount',
  imports: [AmountField],
  template: `
    <app-amount-field
      [label]="t('amount')"
      [currencies]="currencies.isMultiCurrencyEnabled() ? currencies.getShopCurrencies() : []"
      [(amount)]="movement.amount"
      [(currency)]="movement.currency"
    >
      <ng-content select="button" ngProjectAs="button" />
      @if (movement.isForeign() && movement.baseAmount() > 0) {
        <small>
          ≈ <strong class="num">{{ currencies.formatBase(movement.baseAmount()) }}</strong>
          {{ t('savedInBaseCurrency') }}
        </small>
      }
      <ng-content />
    </app-amount-field>
  `,
})
export class MovementAmount {
  protected readonly movement = inject(CashMovement);
  protected readonly currencies = inject(CurrencyService);
  protected readonly t = injectTexts(cashMovementTexts);
}
