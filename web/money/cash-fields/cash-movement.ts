import { Injectable, computed, inject, signal } from '@angular/core';
import { isoDate } from '../../../domain/business-day.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { SMALLEST_AMOUNT } from '../../core/recording/amount-field.ts';

/** A movement as it was recorded, for an edit. */
interface RecordedMovement {
  amount: number;
  currency: string;
  rate: number;
  notes: string;
  date: string;
}

/** Money that is about to enter or leave the till, as it is typed. Every dialog that records some provides its own. */
@Injectable()
export class CashMovement {
  private readonly currencies = inject(CurrencyService);

  readonly amount = signal<number | null>(null);
  readonly currency = signal(this.currencies.getModeValue());
  readonly notes = signal('');
  /** What is kept with its time counts on the day that is being sold in: such an entry says so here. */
  today = (): string => isoDate(new Date());
  /** Emptied, it means today. */
  readonly date = signal(this.today());

  /** What an edit began with. */
  readonly recorded = signal<RecordedMovement | null>(null);

  readonly isValid = computed(() => (this.amount() ?? 0) >= SMALLEST_AMOUNT && this.hasRate());
  readonly hasRate = computed(() => this.keepsCurrency() || this.currencies.hasRate(this.currency()));

  /** The amount in the base currency, 0 while there is none. */
  readonly baseAmount = computed(() =>
    this.currencies.displayToBaseValue(
      Math.max(this.amount() ?? 0, 0),
      this.currencies.getBaseCurrency(),
      this.currency(),
      this.rate(),
    ),
  );
  readonly isForeign = computed(() => this.currency() !== this.currencies.getBaseCurrency());

  /** For the summary: "25 USD ≈ 250,000 SYP". `exact` keeps to the decimals of the base currency. */
  amountText(exact = false): string {
    const base = this.currencies.formatBase(this.baseAmount(), exact);
    const entered = this.amount()?.toLocaleString('en-US', { maximumFractionDigits: 6 });
    return this.currencies.ltr(this.isForeign() ? `${entered} ${this.currency()} ≈ ${base}` : base);
  }

  /** The date if it isn't today. Asked anew each time: a dialog may stay open past midnight. */
  earlierDate(): string | undefined {
    const date = this.date();
    return date && date < this.today() ? date : undefined;
  }

  /** Not the day that it has if nobody chooses one. */
  isOtherDay(): boolean {
    return this.date() !== this.usualDay();
  }

  resetDate(): void {
    this.date.set(this.usualDay());
  }

  /** Goes on from a movement that was recorded before. */
  edit(recorded: RecordedMovement): void {
    this.recorded.set(recorded);
    this.amount.set(recorded.amount);
    this.currency.set(recorded.currency);
    this.notes.set(recorded.notes);
    this.date.set(recorded.date);
  }

  private usualDay(): string {
    return this.recorded()?.date ?? this.today();
  }

  /** What every request about money carries. */
  request() {
    return {
      amount: this.amount() ?? 0,
      currencyMode: this.currency(),
      currencyRate: this.rate(),
      rateOf: this.currency(),
      notes: this.notes().trim() || undefined,
    };
  }

  private keepsCurrency(): boolean {
    return this.recorded()?.currency === this.currency();
  }

  /** An edit keeps the rate of its day as long as it keeps the currency. */
  private rate(): number {
    const recorded = this.recorded();
    if (recorded && this.keepsCurrency()) return recorded.rate;
    return this.currencies.rateFor(this.currency());
  }
}
