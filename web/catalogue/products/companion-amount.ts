import { Component, computed, inject, input, output, signal } from '@angular/core';
import { roundIn } from '../../../domain/money.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { parseAmount } from '../../../domain/digits.ts';

/**
 * Shows an amount in the shop's other main currency beside the field that holds it, and takes it in that currency, too.
 * While it is typed into, it keeps the text as typed.
 */
@Component({
  selector: 'app-companion-amount',
  template: `
    @if (other(); as code) {
      <span class="muted" aria-hidden="true">≈</span>
      <span class="input with-parts">
        <input
          #field
          class="num"
          data-skip
          inputmode="decimal"
          autocomplete="off"
          placeholder="—"
          [attr.aria-label]="label() + ' ' + code"
          [value]="typedText() ?? converted()"
          (focus)="typedText.set(converted())"
          (input)="type(field.value)"
          (blur)="typedText.set(null)"
        />
        <small class="muted">{{ code }}</small>
      </span>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--space-1);
    }
    :host:empty {
      display: none;
    }
  `,
})
export class CompanionAmount {
  readonly amount = input.required<number | null>();
  /** Null is the base currency. */
  readonly currency = input.required<string | null>();
  readonly label = input('');
  /** The amount in its own currency. */
  readonly typed = output<number>();

  private readonly currencies = inject(CurrencyService);

  /** A currency without a rate can't be converted. */
  protected readonly other = computed(() => {
    const other = this.currencies.otherCurrency(this.currency() ?? this.currencies.getBaseCurrency());
    return other && this.currencies.rateFor(other) > 0 ? other : null;
  });
  protected readonly typedText = signal<string | null>(null);
  protected readonly converted = computed(() => {
    const [amount, other] = [this.amount(), this.other()];
    if (!amount || amount < 0 || !other) return '';
    const converted = this.currencies.productPriceToCurrency(amount, this.currency(), other);
    return roundIn(this.currencies.shop(), converted, other).toLocaleString('en-US', {
      maximumFractionDigits: 6,
    });
  });

  protected type(text: string): void {
    this.typedText.set(text);
    const amount = parseAmount(text);
    if (amount === null || amount < 0) return;
    const own = this.currencies.currencyToProductPrice(amount, this.currency(), this.other()!);
    this.typed.emit(this.currencies.roundForBaseStorage(own));
  }
}
