import {
  Component,
  type ElementRef,
  Injector,
  type Signal,
  afterNextRender,
  computed,
  inject,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { Icon } from '../../core/ui/icon.ts';
import { parseAmount } from '../../../domain/digits.ts';
import { type DiscountType } from '../../../domain/pricing.ts';
import { currencyLabelText } from '../../core/currency/currency-label.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { TranslationService, injectTexts } from '../../core/i18n/translation-service.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { UnitLabelPipe } from '../../core/ui/unit-label.ts';
import { NumberField } from '../../core/ui/number-field.ts';
import { Checkout } from './checkout.ts';
import { ClientSearch } from '../../parties/shared/client-search.ts';
import { creditCoverage } from './credit-coverage.ts';
import { LiveCart } from './live-cart.ts';
import { tillTexts } from './texts.ts';

/** The last look at a sale: prices, discount, what is charged and who pays. */
@Component({
  selector: 'app-checkout-dialog',
  imports: [ClientSearch, Dialog, Icon, NumberField, UnitLabelPipe],
  templateUrl: './checkout-dialog.html',
  styleUrl: './checkout-dialog.css',
  host: { '(input)': 'watch($any($event.target))' },
})
export class CheckoutDialog {
  protected readonly checkout = inject(Checkout);
  protected readonly live = inject(LiveCart);
  private readonly currency = inject(CurrencyService);
  private readonly translation = inject(TranslationService);

  private readonly injector = inject(Injector);
  private readonly discountField = viewChild<ElementRef<HTMLInputElement>>('discount');
  private readonly paidField = viewChild<ElementRef<HTMLInputElement>>('paid');
  private readonly noteField = viewChild<ElementRef<HTMLTextAreaElement>>('note');
  /** Where something was typed that is no amount. */
  private unclear?: HTMLInputElement;

  protected readonly t = injectTexts(tillTexts);
  protected readonly cart = this.live.cart;
  protected readonly settlement = this.checkout.settlement;
  protected readonly unit = computed(() => currencyLabelText(this.live.money().code, this.translation));
  protected readonly discountTypes = computed<readonly [DiscountType, string][]>(() => [
    ['NONE', this.t('discountNone')],
    ['PERCENTAGE', '%'],
    ['FIXED', this.unit()],
  ]);
  protected readonly coverage = creditCoverage();

  /** What isn't simply paid in full is never hidden. */
  private readonly isSpecial = computed(
    () => this.settlement().shortfall > 0 || this.settlement().change > 0,
  );
  protected readonly isPaymentOpen = linkedSignal<boolean, boolean>({
    source: this.isSpecial,
    computation: (isSpecial, before) => isSpecial || (before?.value ?? false),
  });

  protected readonly isNoteOpen = signal(!!this.cart().note);

  protected readonly roundingHint = computed(() => {
    const { rounding } = this.settlement();
    const amount = this.typed(Math.abs(rounding));
    return rounding && this.t(rounding > 0 ? 'roundingHintExtra' : 'roundingHintDeficit', { amount });
  });

  protected watch(field: HTMLInputElement): void {
    if (!field.matches('.num')) return;
    if (field.value.trim() && parseAmount(field.value) === null) this.unclear = field;
    else if (field === this.unclear) this.unclear = undefined;
  }

  /** An empty field says "all of it"; one with "12,5" in it doesn't, even after it was emptied for that. */
  protected confirm(): void {
    const field = this.unclear;
    if (!field?.isConnected || parseAmount(field.value) !== null) return void this.checkout.confirm();
    // Told once, the cashier may mean the empty field.
    if (!field.value) this.unclear = undefined;
    this.checkout.error.set(this.t('pleaseFillAllFields'));
    field.focus();
  }

  protected chooseDiscount(type: DiscountType): void {
    this.checkout.payment.changeDiscount(type, this.cart().discount.value ?? null);
    this.focusOnceShown(this.discountField);
  }

  protected base(amount: number): string {
    return this.currency.format(amount);
  }

  /** An amount that is in the display currency already. */
  protected typed(amount: number): string {
    return this.currency.formatInMode(amount);
  }

  protected openNote(): void {
    this.isNoteOpen.set(true);
    this.focusOnceShown(this.noteField);
  }

  protected changeNote(note: string): void {
    this.live.change(cart => ({ ...cart, note }));
  }

  protected togglePayment(): void {
    this.isPaymentOpen.update(isOpen => this.isSpecial() || !isOpen);
    this.focusOnceShown(this.paidField);
  }

  private focusOnceShown(field: Signal<ElementRef<HTMLElement> | undefined>): void {
    afterNextRender(() => field()?.nativeElement.focus(), { injector: this.injector });
  }
}
