import { Component, computed, inject } from '@angular/core';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { TranslationService, injectTexts } from '../../core/i18n/translation-service.ts';
import { Icon } from '../../core/ui/icon.ts';
import { LiveCart } from '../both-tills/live-cart.ts';
import { Checkout } from './checkout.ts';
import { creditCoverage } from './credit-coverage.ts';
import { tillTexts } from './texts.ts';

/** What the cart comes to, and the way to sell it. */
@Component({
  selector: 'app-totals-panel',
  imports: [Icon],
  templateUrl: './totals-panel.html',
  styleUrl: './totals-panel.css',
})
export class TotalsPanel {
  protected readonly live = inject(LiveCart);
  protected readonly checkout = inject(Checkout);
  private readonly currency = inject(CurrencyService);
  private readonly translation = inject(TranslationService);

  protected readonly t = injectTexts(tillTexts);
  protected readonly total = computed(() => this.currency.format(this.live.total()));
  protected readonly coverage = creditCoverage();

  protected readonly priceList = computed(() => {
    const list = this.live.lists().find(({ id }) => id === this.live.cart().priceList?.id);
    return list && (this.translation.language() === 'ar' ? list.nameAr : list.nameEn);
  });

  protected readonly balance = computed(() => {
    const { client } = this.live.cart();
    const balance = client?.balance ?? 0;
    const sign = this.currency.baseAmountSign(balance);
    if (!client || !sign) return null;
    const own = client.nativeBalanceAmount ?? null;
    const amount = this.currency.formatBalanceExact(
      Math.abs(balance),
      own === null ? null : Math.abs(own),
      client.nativeBalanceCurrency,
      client.preferredCurrency,
    );
    return { isCredit: sign < 0, amount };
  });

  protected readonly credit = computed(() => {
    const { client, credit } = this.live.cart();
    return client && this.currency.baseAmountSign(credit) > 0 ? this.currency.format(credit, true) : null;
  });

  protected clear(): void {
    const { id, slot } = this.live.cart();
    this.live.start({ id, slot });
    this.checkout.beginAnew();
  }
}
