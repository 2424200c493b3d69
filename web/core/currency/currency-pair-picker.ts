import { Component, computed, inject, input, model } from '@angular/core';
import { CURRENCIES, type CurrencyInfo } from '../../../domain/currencies.ts';
import { type StoreType, normalizeStoreType } from '../../../domain/storeTypes.ts';
import { TranslationService, injectTexts } from '../i18n/translation-service.ts';
import { RateField } from './rate-field.ts';
import { currencyTexts } from './texts.ts';

export interface PickedCurrency {
  code: string;
  rate: number | null;
}

const isUsable = (rate: number | null | undefined): rate is number => Number.isFinite(rate) && rate! > 0;

/** Whether every further currency can be converted. */
export const extraCurrenciesValid = (extras: readonly PickedCurrency[]): boolean =>
  extras.every(({ code, rate }) => !!code && isUsable(rate));

/** Trades that buy and price their goods in dollars. */
const dollarTrades: readonly StoreType[] = ['electronics', 'ceramic', 'hardware'];

/** Chooses the currency of the books and those beside it, with their rates. */
@Component({
  selector: 'app-currency-pair-picker',
  imports: [RateField],
  template: `
    <fieldset [disabled]="disabled()">
      <legend>{{ t('baseCurrencyQuestion') }}</legend>
      <div class="buttons">
        @for (currency of currencies; track currency.code) {
          <button
            type="button"
            class="chip"
            [attr.aria-pressed]="currency.code === base()"
            (click)="chooseBase(currency.code)"
          >
            {{ name(currency) }} <span class="num muted">{{ currency.code }}</span>
            @if (currency.code === recommended()) {
              <span class="badge accent">{{ t('recommended') }}</span>
            }
          </button>
        }
      </div>
    </fieldset>

    @if (base()) {
      <fieldset [disabled]="disabled()">
        <legend>{{ t('otherCurrenciesQuestion') }}</legend>
        <div class="buttons">
          @for (currency of currencies; track currency.code) {
            @if (currency.code !== base()) {
              <button
                type="button"
                class="chip"
                [attr.aria-pressed]="isPicked(currency.code)"
                (click)="toggle(currency.code)"
              >
                {{ name(currency) }} <span class="num muted">{{ currency.code }}</span>
              </button>
            }
          }
        </div>
      </fieldset>
    }

    @if (showRate() && others().length) {
      <fieldset [disabled]="disabled()">
        <legend>{{ t('exchangeRate') }}</legend>
        @for (other of others(); track other.code) {
          <app-rate-field
            [base]="base()"
            [code]="other.code"
            [rate]="other.rate"
            [disabled]="disabled()"
            (rateChange)="setRate(other.code, $event)"
          />
        }
      </fieldset>
    }
  `,
  styles: `
    :host,
    fieldset {
      display: grid;
      gap: var(--space-3);
    }

    :host {
      gap: var(--space-5);
    }

    legend {
      margin-block-end: var(--space-2);
      font-weight: 500;
    }
  `,
})
export class CurrencyPairPickerWidget {
  /** Empty while none is chosen. */
  readonly base = model('');
  /** "NONE" for a shop with one currency; none while no base is chosen. */
  readonly second = model<string | null | undefined>();
  readonly rate = model<number | null | undefined>();
  readonly extras = model<PickedCurrency[]>([]);
  readonly showRate = input(false);
  readonly storeType = input<string | null>();
  readonly disabled = input(false);

  protected readonly t = injectTexts(currencyTexts);
  protected readonly currencies = CURRENCIES;
  protected readonly recommended = computed(() =>
    dollarTrades.includes(normalizeStoreType(this.storeType())) ? 'USD' : 'SYP',
  );
  /** The second currency and those after it. */
  protected readonly others = computed<PickedCurrency[]>(() => {
    const second = this.second();
    const first = second && second !== 'NONE' ? [{ code: second, rate: this.rate() ?? null }] : [];
    return [...first, ...this.extras()];
  });
  private readonly translation = inject(TranslationService);

  protected name({ nameAr, nameEn }: CurrencyInfo): string {
    return this.translation.language() === 'ar' ? nameAr : nameEn;
  }

  protected isPicked(code: string): boolean {
    return this.others().some(other => other.code === code);
  }

  /** Rates were typed against the old base, so they don't hold any more. */
  protected chooseBase(code: string): void {
    if (code === this.base()) return;
    this.base.set(code);
    this.pick(this.others().flatMap(other => (other.code === code ? [] : [{ ...other, rate: null }])));
  }

  protected toggle(code: string): void {
    const others = this.others();
    this.pick(
      this.isPicked(code) ? others.filter(other => other.code !== code) : [...others, { code, rate: null }],
    );
  }

  protected setRate(code: string, rate: number | null): void {
    this.pick(this.others().map(other => (other.code === code ? { code, rate } : other)));
  }

  private pick([second, ...extras]: PickedCurrency[]): void {
    this.second.set(second?.code ?? 'NONE');
    this.rate.set(second?.rate);
    this.extras.set(extras);
  }
}
