import { Component, computed, inject } from '@angular/core';
import { CurrencyLabelPipe } from '../../core/currency/currency-label.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { shopToday } from '../../core/shop/shop-day.ts';
import { clock } from '../../core/ui/clock.ts';
import { DateField } from '../../core/ui/date-field.ts';
import { Icon } from '../../core/ui/icon.ts';
import { LiveCart } from '../both-tills/live-cart.ts';
import { SaleWorker } from '../both-tills/sale-worker.ts';
import { ClientArea } from './client-area.ts';
import { tillTexts } from './texts.ts';

/** What holds for the whole sale: client, currency, date, worker. */
@Component({
  selector: 'app-sale-options',
  imports: [ClientArea, CurrencyLabelPipe, DateField, Icon, SaleWorker],
  template: `
    <app-client-area />
    @if (currency.isMultiCurrencyEnabled()) {
      <div class="segments" role="group">
        @for (code of currency.getShopCurrencies(); track code) {
          <button type="button" [attr.aria-pressed]="code === live.money().code" (click)="live.sellIn(code)">
            {{ code | currencyLabel }}
          </button>
        }
      </div>
    }
    <div class="date" [title]="t('saleDateHint')">
      <label class="muted small" for="sale-date">{{ t('saleDate') }}</label>
      <app-date-field
        required
        class="grow"
        inputId="sale-date"
        [class.warning]="live.cart().date"
        [max]="today()"
        [value]="live.cart().date ?? today()"
        (valueChange)="setDate($event)"
      />
      @if (live.cart().date) {
        <button
          type="button"
          class="button quiet small icon"
          [title]="t('resetToToday')"
          [attr.aria-label]="t('resetToToday')"
          (click)="setDate('')"
        >
          <svg icon="rotateCcw"></svg>
        </button>
      }
    </div>
    <app-sale-worker />
  `,
  styleUrl: './sale-options.css',
})
export class SaleOptions {
  protected readonly live = inject(LiveCart);
  protected readonly currency = inject(CurrencyService);
  protected readonly t = injectTexts(tillTexts);
  private readonly now = clock(60_000);
  protected readonly today = computed(() => shopToday(this.now()));

  protected setDate(date: string): void {
    const isEarlier = date && date < this.today();
    this.live.change(cart => ({ ...cart, date: isEarlier ? date : null }));
  }
}
