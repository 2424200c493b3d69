import { Component, computed, inject, input, model } from '@angular/core';
import { CURRENCIES, type CurrencyInfo, strongerCurrency } from '../../../domain/currencies.ts';
import { normalizeStoreType } from '../../../domain/storeTypes.ts';
import { TranslationService, injectTexts } from '../../core/i18n/translation-service.ts';
import { parseAmount } from '../../core/ui/parse-amount.ts';
import { firstRunTexts } from './texts.ts';

export interface CurrencyWithRate {
  code: string;
  /** Null until one was typed. */
  rate: number | null;
}

/** Shops whose goods are mostly bought and priced in dollars. */
const DOLLAR_SHOPS = ['electronics', 'ceramic', 'hardware', 'wholesale', 'packaging'];

/** The currencies of a new shop: one for its books, and any others it takes, with their rates. */
@Component({
  selector: 'app-currency-pair-picker',
  templateUrl: './currency-pair-picker.html',
  styleUrl: './currency-pair-picker.css',
})
export class CurrencyPairPickerWidget {
  readonly storeType = input<string>();
  readonly showRate = input(true);
  /** Empty while none is chosen. */
  readonly base = model('');
  /** The first other currency, "NONE" for a shop with one; unset while there is no base currency. */
  readonly second = model<string>();
  readonly rate = model<number | null>(null);
  readonly extras = model<readonly CurrencyWithRate[]>([]);

  private readonly translation = inject(TranslationService);
  protected readonly t = injectTexts(firstRunTexts);
  protected readonly recommended = computed(() =>
    DOLLAR_SHOPS.includes(normalizeStoreType(this.storeType())) ? 'USD' : 'SYP',
  );
  protected readonly currencies = computed(() =>
    [...CURRENCIES].sort(
      (a, b) => Number(b.code === this.recommended()) - Number(a.code === this.recommended()),
    ),
  );
  protected readonly others = computed<readonly CurrencyWithRate[]>(() => {
    const second = this.second();
    return second && second !== 'NONE' ? [{ code: second, rate: this.rate() }, ...this.extras()] : [];
  });

  protected name({ nameAr, nameEn }: CurrencyInfo): string {
    return this.translation.language() === 'ar' ? nameAr : nameEn;
  }

  protected isTicked(code: string): boolean {
    return this.others().some(currency => currency.code === code);
  }

  /** Rates are quoted against the base, so they have to be typed anew. */
  protected chooseBase(base: string): void {
    this.base.set(base);
    this.setOthers(this.others().flatMap(({ code }) => (code === base ? [] : [{ code, rate: null }])));
  }

  protected toggle(code: string): void {
    const others = this.others().filter(currency => currency.code !== code);
    this.setOthers(this.isTicked(code) ? others : [...others, { code, rate: null }]);
  }

  protected setRate(code: string, text: string): void {
    const rate = parseAmount(text);
    this.setOthers(this.others().map(currency => (currency.code === code ? { code, rate } : currency)));
  }

  /** The two sides of a rate: one of the first is worth so many of the second. */
  protected pair(code: string): readonly [string, string] {
    const unit = strongerCurrency(this.base(), code);
    return [unit, unit === code ? this.base() : code];
  }

  private setOthers([second, ...extras]: readonly CurrencyWithRate[]): void {
    this.second.set(second?.code ?? 'NONE');
    this.rate.set(second?.rate ?? null);
    this.extras.set(extras);
  }
}
