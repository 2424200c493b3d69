import { Component, inject, input, output } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { map } from 'rxjs';
import { type PackagingPrice } from '../../../domain/records/price-list.ts';
import { PriceListService } from '../../api/price-list-service.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { TranslationService, injectTexts } from '../../core/i18n/translation-service.ts';

/** What a line would cost in each price list. */
@Component({
  selector: 'app-list-prices',
  host: { class: 'menu' },
  template: `
    @for (price of prices.value(); track price.priceListId) {
      <button type="button" class="menu-item" (click)="picked.emit(price)">
        <span>{{ nameOf(price) }}</span><span class="num">{{ amountOf(price) }}</span>
      </button>
    } @empty {
      <p class="menu-item muted">{{ prices.isLoading() ? t('loading') + '…' : '—' }}</p>
    }
  `,
})
export class ListPrices {
  readonly productId = input.required<number>();
  readonly packagingId = input<number>();
  readonly picked = output<PackagingPrice>();

  private readonly service = inject(PriceListService);
  private readonly currency = inject(CurrencyService);
  private readonly translation = inject(TranslationService);
  protected readonly t = injectTexts();

  protected readonly prices = rxResource({
    params: () => this.productId(),
    stream: ({ params: productId }) =>
      this.service
        .getPackagingPricesForProduct(productId)
        .pipe(map(prices => prices.filter(price => price.packagingId === this.packagingId()))),
    defaultValue: [],
  });

  protected nameOf({ priceListName, priceListNameAr }: PackagingPrice): string {
    return (this.translation.language() === 'ar' && priceListNameAr) || priceListName;
  }

  protected amountOf({ price, currency }: PackagingPrice): string {
    return this.currency.formatProductPrice(price, currency);
  }
}
