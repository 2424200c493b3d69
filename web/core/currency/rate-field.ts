import { Component, computed, inject, input, linkedSignal, model } from '@angular/core';
import { rateComma, strongerCurrency } from '../../../domain/currencies.ts';
import { parseAmount } from '../../../domain/digits.ts';
import { formatRate } from '../../../domain/money.ts';
import { TranslationService } from '../i18n/translation-service.ts';
import { selectText } from '../ui/select-text.ts';
import { currencyLabelText } from './currency-label.ts';

/** "1 USD = [ 15000 ] SYP": the rate between two currencies, typed per unit of the stronger one. */
@Component({
  selector: 'app-rate-field',
  template: `
    <span>1 {{ unit() }} =</span>
    <input
      #field
      class="num"
      inputmode="decimal"
      autocomplete="off"
      [attr.aria-label]="'1 ' + unit() + ' = ? ' + quote()"
      [attr.aria-invalid]="!!text() && rate() === null"
      [disabled]="disabled()"
      [value]="text()"
      (focus)="comma().watch(field.value); selectText(field)"
      (input)="type(field.value)"
    />
    <span>{{ label() }}</span>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--space-2);
      inline-size: fit-content;
      justify-self: start;
      direction: ltr;
    }

    input {
      max-inline-size: 9rem;
    }

    span {
      white-space: nowrap;
    }
  `,
})
export class RateField {
  readonly base = input.required<string>();
  readonly code = input.required<string>();
  readonly disabled = input(false);
  /** Null while no usable rate is typed. */
  readonly rate = model<number | null>(null);

  private readonly translation = inject(TranslationService);
  protected readonly selectText = selectText;
  protected readonly unit = computed(() => strongerCurrency(this.base(), this.code()));
  protected readonly quote = computed(() => (this.unit() === this.base() ? this.code() : this.base()));
  protected readonly label = computed(() => currencyLabelText(this.quote(), this.translation));
  protected readonly comma = computed(() => rateComma(this.base(), this.code()));
  private typed: number | null = null;
  /** Follows a rate set from outside, and stays as typed otherwise. */
  protected readonly text = linkedSignal<number | null, string>({
    source: this.rate,
    computation: (rate, previous) =>
      previous && rate === this.typed ? previous.value : rate === null ? '' : formatRate(rate),
  });

  protected type(text: string): void {
    this.comma().watch(text);
    const rate = parseAmount(this.comma().read(text));
    this.typed = rate && rate > 0 ? rate : null;
    this.text.set(text);
    this.rate.set(this.typed);
  }
}
