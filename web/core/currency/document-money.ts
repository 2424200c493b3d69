import { Injectable, inject } from '@angular/core';
import { convert } from '../../../domain/money.ts';
import { CurrencyService } from './currency-service.ts';

/** A sale, purchase or return: what it was made in, at which rate. */
interface DocumentCurrency {
  currencyMode?: string | null;
  currencyRate?: number | null;
}

/** Writes the amounts of a document in its own currency at its own rate: what happened stays as it was. */
@Injectable({ providedIn: 'root' })
export class DocumentMoney {
  private readonly currency = inject(CurrencyService);

  /** An amount that is in the document's currency already. */
  own(amount: number | null | undefined, { currencyMode }: DocumentCurrency, exact = false): string {
    return this.currency.formatInCurrency(amount, currencyMode || this.currency.getBaseCurrency(), exact);
  }

  /** An amount in the base currency. */
  base(amount: number | null | undefined, document: DocumentCurrency, exact = false): string {
    const base = this.currency.getBaseCurrency();
    const code = document.currencyMode || base;
    const rate = document.currencyRate || this.currency.rateFor(code);
    return this.own(convert(this.currency.shop(), amount ?? 0, base, code, rate), document, exact);
  }
}
