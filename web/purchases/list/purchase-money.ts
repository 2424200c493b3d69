import { Injectable, inject } from '@angular/core';
import { type Purchase } from '../../../domain/records/purchase.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';

/** Writes the amounts of a purchase in its own currency, at the rate it was recorded at. */
@Injectable({ providedIn: 'root' })
export class PurchaseMoney {
  private readonly currency = inject(CurrencyService);

  /** An amount that is in the purchase's currency already. */
  own(amount: number | null | undefined, { currencyMode }: Purchase): string {
    return this.currency.formatInCurrency(amount, currencyMode || this.currency.getBaseCurrency());
  }

  /** An amount in the base currency. */
  base(amount: number | null | undefined, purchase: Purchase): string {
    const base = this.currency.getBaseCurrency();
    const code = purchase.currencyMode || base;
    const own = this.currency.baseToDisplayValue(amount ?? 0, base, code, purchase.currencyRate || 1);
    return this.own(own, purchase);
  }
}
