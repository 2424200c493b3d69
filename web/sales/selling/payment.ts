import { type Signal, computed, inject, signal } from '@angular/core';
import { type DiscountType, roundingCapFor } from '../../../domain/pricing.ts';
import { type RoundingSettings } from '../../../domain/records/settings.ts';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { RoundingSettingsService } from '../../core/currency/rounding-settings-service.ts';
import { type Terms, settle } from '../cart/settlement.ts';

/** What is being paid for. */
interface Payable {
  terms: Signal<Terms>;
  /** In the base currency, before the discount. */
  subtotal: Signal<number>;
  change: (change: Partial<Terms>) => void;
}

/**
 * Discount, amount charged and amount paid, as the cashier types them, and who then pays how much. Made by the screen
 * that sells: `payment = new Payment({ terms, subtotal, change })`.
 */
export class Payment {
  private readonly config = inject(ClientConfigService);
  private readonly currency = inject(CurrencyService);
  private readonly roundingSettings = inject(RoundingSettingsService);
  private readonly of: Payable;
  readonly terms: Signal<Terms>;
  readonly subtotal: Signal<number>;

  private readonly rounding = signal<RoundingSettings | null>(null);
  private isPaidTyped = false;

  readonly hasClientLedger = computed(() => this.config.isFeatureEnabled('clientLedger'));
  readonly settlement = computed(() =>
    settle(this.of.terms(), this.of.subtotal(), {
      hasClientLedger: this.hasClientLedger(),
      roundingCap: this.roundingCap(),
    }),
  );
  /** The text that says why it can't be sold like this. */
  readonly problem = computed(() => {
    const { problem, isRoundingAllowed } = this.settlement();
    return problem ?? (isRoundingAllowed ? null : 'roundingCapExceeded');
  });

  private readonly roundingCap = computed(() => {
    const settings = this.rounding();
    const { code } = this.of.terms().money;
    return settings ? roundingCapFor(settings, code, this.currency.isStrongCurrency(code)) : 0;
  });

  constructor(of: Payable) {
    this.of = of;
    this.terms = of.terms;
    this.subtotal = of.subtotal;
  }

  /** Begins with all of the computed total, paid in full. */
  start(): void {
    this.isPaidTyped = false;
    this.chargeComputedTotal();
    this.roundingSettings.get().then(
      settings => this.rounding.set(settings),
      () => this.rounding.set(null),
    );
  }

  chargeComputedTotal(): void {
    this.of.change({ amountToCharge: this.settlement().computedTotal });
    this.payWhatIsDue();
  }

  /** What the client hands over is all that is due, until somebody types another amount. */
  payWhatIsDue(): void {
    if (!this.isPaidTyped) this.of.change({ paid: this.settlement().due });
  }

  payInFull(): void {
    this.isPaidTyped = false;
    this.payWhatIsDue();
  }

  changeDiscount(type: DiscountType, value: number | null): void {
    this.of.change({ discount: { type, value: type === 'NONE' ? null : value } });
    this.chargeComputedTotal();
    const { paid } = this.of.terms();
    this.of.change({ paid: paid && Math.min(paid, this.settlement().toCharge) });
  }

  changeAmountToCharge(amount: number | null): void {
    this.of.change({ amountToCharge: amount === null ? null : Math.max(0, amount) });
    this.payInFull();
  }

  changePaid(amount: number | null): void {
    this.isPaidTyped = true;
    this.of.change({ paid: amount === null ? null : Math.max(0, amount) });
  }
}
