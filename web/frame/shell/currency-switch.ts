import { Component, inject } from '@angular/core';
import { CurrencyLabelPipe } from '../../core/currency/currency-label.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { frameTexts } from '../texts.ts';
import { DisplayCurrency } from './display-currency.ts';

@Component({
  selector: 'app-currency-switch',
  imports: [CurrencyLabelPipe],
  template: `
    <div class="segments" role="group" [attr.aria-label]="t('displayCurrency')">
      @for (code of currency.getShopCurrencies(); track code) {
        <button
          type="button"
          [attr.aria-pressed]="code === currency.getModeValue()"
          [disabled]="display.isRateMissing() && code !== currency.getBaseCurrency()"
          [title]="
            display.isRateMissing() && code !== currency.getBaseCurrency() ? t('exchangeRateUnknownNote') : ''
          "
          (click)="display.choose(code)"
        >
          {{ code | currencyLabel }}
        </button>
      }
    </div>
  `,
  styles: '.segments { inline-size: 100%; }',
})
export class CurrencySwitch {
  protected readonly currency = inject(CurrencyService);
  protected readonly display = inject(DisplayCurrency);
  protected readonly t = injectTexts(frameTexts);
}
