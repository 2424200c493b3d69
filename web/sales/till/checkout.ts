import { Injectable, computed, effect, inject, signal, untracked } from '@angular/core';
import { Subject, firstValueFrom } from 'rxjs';
import { type DiscountType, roundingCapFor } from '../../../domain/pricing.ts';
import { type Sale, type SaleRequest } from '../../../domain/records/sale.ts';
import { type RoundingSettings } from '../../../domain/records/settings.ts';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { newSaleId } from '../../core/connection/offline-storage-service.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { RoundingSettingsService } from '../../core/currency/rounding-settings-service.ts';
import { ApiError, errorText } from '../../core/http/api-error.ts';
import { TranslationService, injectTexts } from '../../core/i18n/translation-service.ts';
import { NotificationService } from '../../core/notifications/notification-service.ts';
import { ShiftService } from '../../shifts/shared/shift-service.ts';
import { type Cart, quantityOf, soldLines, withoutEmptyLines } from '../cart/cart.ts';
import { saleRequest } from '../cart/sale-request.ts';
import { settle } from '../cart/settlement.ts';
import { soldOutBy } from '../cart/stock.ts';
import {
  type Summary,
  hasAllPrices,
  settlePrice,
  subtotalOf,
  summarise,
  typePrice,
} from '../cart/summary.ts';
import { LiveShelves } from '../selling/live-shelves.ts';
import { SaleService, isQueued } from '../selling/sale-service.ts';
import { LiveCart } from './live-cart.ts';
import { OpenCarts } from './open-carts.ts';
import { type TillTextKey, tillTexts } from './texts.ts';

/** What the cashier is shown of a finished sale. */
export interface FinishedSale {
  sale: Sale;
  isQueued: boolean;
  total: string;
  /** How much of the client's credit was used; empty when none was. */
  credit: string;
  clientName?: string;
  items: { name: string; quantity: number; unit: string; total: string }[];
}

/** A sale on its way to the backend. */
interface Attempt {
  id: string;
  request: SaleRequest;
  /** The request but for its time of day. */
  content: string;
}

/** From the cart to a recorded sale. */
@Injectable()
export class Checkout {
  private readonly live = inject(LiveCart);
  private readonly carts = inject(OpenCarts);
  private readonly shelves = inject(LiveShelves);
  private readonly sales = inject(SaleService);
  private readonly shifts = inject(ShiftService);
  private readonly currency = inject(CurrencyService);
  private readonly config = inject(ClientConfigService);
  private readonly roundingSettings = inject(RoundingSettingsService);
  private readonly notifications = inject(NotificationService);
  private readonly translation = inject(TranslationService);
  private readonly t = injectTexts(tillTexts);

  readonly isOpen = signal(false);
  readonly summary = signal<Summary>([]);
  /** Lines below cost that the cashier is asked about. */
  readonly belowCost = signal<Summary>([]);
  readonly finished = signal<FinishedSale | null>(null);
  readonly error = signal('');
  readonly isSending = this.live.isFrozen;
  /** Tells of each sale that was recorded or queued. */
  readonly sold = new Subject<void>();
  /** Tells that there is less in stock than the cart holds. */
  readonly refused = new Subject<void>();

  private readonly rounding = signal<RoundingSettings | null>(null);
  private isPaidTyped = false;
  /** The last of each cart that isn't known to be sold; a held cart keeps its own. */
  private readonly attempts = new Map<string, Attempt>();

  readonly hasClientLedger = computed(() => this.config.isFeatureEnabled('clientLedger'));
  readonly subtotal = computed(() => subtotalOf(this.summary()));
  readonly hasAllPrices = computed(() => hasAllPrices(this.summary()));
  readonly settlement = computed(() =>
    settle(this.live.cart(), this.subtotal(), {
      hasClientLedger: this.hasClientLedger(),
      roundingCap: this.roundingCap(),
    }),
  );
  readonly canConfirm = computed(() => {
    const { problem, isRoundingAllowed } = this.settlement();
    return !this.isSending() && this.hasAllPrices() && !problem && isRoundingAllowed;
  });
  readonly needsShift = computed(() => this.config.isFeatureEnabled('shifts') && !this.shifts.activeShift);

  private readonly roundingCap = computed(() => {
    const settings = this.rounding();
    const { code } = this.live.money();
    return settings ? roundingCapFor(settings, code, this.currency.isStrongCurrency(code)) : 0;
  });

  constructor() {
    // The next customer may buy just the same.
    effect(() => {
      if (!this.live.soldCount()) this.attempts.delete(this.live.cart().id);
    });
    // Prices to confirm are in the display currency, too.
    effect(() => {
      this.live.money();
      untracked(() => this.isOpen() && !this.isSending() && this.summariseAgain());
    });
  }

  /** Checks the cart and asks the cashier to confirm it. */
  open(): void {
    if (this.isSending() || this.isOpen()) return;
    this.live.change(withoutEmptyLines);
    const problem = this.problemOfCart();
    this.error.set(problem ? this.t(problem) : '');
    if (problem) return;
    this.summariseAgain();
    this.isPaidTyped = false;
    this.chargeComputedTotal();
    this.isOpen.set(true);
    void this.live.creditLoaded.then(() => this.payWhatIsDue());
    this.roundingSettings.get().then(
      settings => this.rounding.set(settings),
      () => this.rounding.set(null),
    );
  }

  close(): void {
    this.isOpen.set(false);
    this.belowCost.set([]);
    this.summary.set([]);
    this.error.set('');
    this.live.change(cart => ({ ...cart, discount: { type: 'NONE' }, amountToCharge: null, paid: null }));
  }

  /** Takes over what was scanned while the cashier confirms. */
  refresh(): void {
    if (!this.isOpen()) return;
    this.belowCost.set([]);
    this.summariseAgain();
    this.chargeComputedTotal();
  }

  typePrice(lineId: number, price: number | null): void {
    this.summary.set(typePrice(this.summary(), this.live.money(), lineId, price));
    this.chargeComputedTotal();
  }

  settlePrice(lineId: number): void {
    if (this.hasAllPrices()) return;
    this.summary.set(settlePrice(this.summary(), this.live.money(), lineId));
    this.chargeComputedTotal();
  }

  changeDiscount(type: DiscountType, value: number | null): void {
    this.live.change(cart => ({ ...cart, discount: { type, value: type === 'NONE' ? null : value } }));
    this.chargeComputedTotal();
    const { toCharge } = this.settlement();
    this.live.change(cart => ({ ...cart, paid: cart.paid && Math.min(cart.paid, toCharge) }));
  }

  changeAmountToCharge(amount: number | null): void {
    this.live.change(cart => ({ ...cart, amountToCharge: amount === null ? null : Math.max(0, amount) }));
    this.payInFull();
  }

  changePaid(amount: number | null): void {
    this.isPaidTyped = true;
    this.live.change(cart => ({ ...cart, paid: amount === null ? null : Math.max(0, amount) }));
  }

  payInFull(): void {
    this.isPaidTyped = false;
    this.payWhatIsDue();
  }

  /** Sells, unless something is wrong or, at first, below cost. */
  async confirm({ isBelowCostMeant = false } = {}): Promise<void> {
    if (this.isSending() || !this.isOpen() || !this.hasAllPrices()) return;
    const problem = this.problemOfCart() ?? this.problemOfPayment();
    this.error.set(problem ? this.t(problem) : '');
    if (problem) return;
    const belowCost = this.summary().filter(({ cost, unitPrice }) => cost > 0 && unitPrice < cost);
    if (belowCost.length && !isBelowCostMeant) return this.belowCost.set(belowCost);
    this.belowCost.set([]);
    await this.send();
  }

  private summariseAgain(): void {
    this.summary.set(summarise(this.live.cart(), this.shelves.shelves(), this.summary()));
  }

  private chargeComputedTotal(): void {
    this.live.change(cart => ({ ...cart, amountToCharge: this.settlement().computedTotal }));
    this.payWhatIsDue();
  }

  /** What the client hands over is all that is due, until somebody types another amount. */
  private payWhatIsDue(): void {
    if (!this.isPaidTyped) this.live.change(cart => ({ ...cart, paid: this.settlement().due }));
  }

  private problemOfCart(): TillTextKey | null {
    const cart = this.live.cart();
    const shelves = this.shelves.shelves();
    const lines = soldLines(cart);
    if (this.needsShift()) return 'noOpenShiftError';
    if (!lines.length) return 'pleaseAddAtLeastOneItem';
    // What is missing may be what this very sale took, before its answer got lost; the backend knows.
    if (!this.attempts.has(cart.id) && lines.some(line => this.live.isShort(line)))
      return 'saleQtyExceedsStock';
    return lines.every(line => quantityOf(shelves, line) > 0) ? null : 'pleaseFillAllFields';
  }

  private problemOfPayment(): TillTextKey | null {
    const { problem, isRoundingAllowed } = this.settlement();
    return problem ?? (isRoundingAllowed ? null : 'roundingCapExceeded');
  }

  private async send(): Promise<void> {
    const cart = this.live.cart();
    const request = saleRequest(cart, this.summary(), this.settlement(), {
      language: this.translation.getCurrentLanguageValue(),
      shiftId: this.config.isFeatureEnabled('shifts') ? this.shifts.activeShift?.id : undefined,
      hasCommissions: this.config.isFeatureEnabled('commissions'),
      now: new Date(),
    });
    this.isSending.set(true);
    try {
      const attempt = this.attemptAt(cart, request);
      const sale = await firstValueFrom(this.sales.createSale(attempt.request, attempt.id));
      this.isSending.set(false);
      this.finish(cart, sale);
    } catch (error) {
      this.isSending.set(false);
      this.fail(error);
    }
  }

  /** The same sale sent again keeps its id, so that it counts once even if the first answer was lost. */
  private attemptAt({ id }: Cart, request: SaleRequest): Attempt {
    const content = JSON.stringify({ ...request, saleDate: request.saleDate?.slice(0, 10) });
    const last = this.attempts.get(id);
    if (last?.content === content) return last;
    const attempt = { id: newSaleId(), request, content };
    this.attempts.set(id, attempt);
    return attempt;
  }

  private finish(cart: Cart, sale: Sale): void {
    const soldOut = soldOutBy(this.shelves.shelves(), soldLines(cart));
    this.attempts.delete(cart.id);
    this.finished.set(this.describe(cart, sale));
    this.isOpen.set(false);
    this.summary.set([]);
    if (isQueued(sale)) this.shelves.takeOff(soldLines(cart));
    this.carts.sold();
    this.live.backToUsualCurrency();
    void this.shelves.refresh();
    this.sold.next();
    if (soldOut.length) this.tellSoldOut(soldOut);
    this.notifications.refreshSummary();
  }

  private describe(cart: Cart, sale: Sale): FinishedSale {
    const { code, shop } = cart.money;
    const currency = sale.currencyMode ?? shop.base;
    const credit = sale.creditApplied ?? 0;
    return {
      sale,
      isQueued: isQueued(sale),
      total: isQueued(sale)
        ? this.currency.formatInCurrency(this.settlement().toCharge, code)
        : this.currency.formatInCurrency(sale.totalAmount, currency),
      credit:
        credit > 0
          ? this.currency.formatInCurrency(
              this.currency.baseToDisplayValue(credit, shop.base, currency, sale.currencyRate ?? 1),
              currency,
              true,
            )
          : '',
      clientName: cart.client?.name,
      items: this.summary().map(({ name, quantity, unit, total }) => ({
        name,
        quantity,
        unit,
        total: this.currency.format(total),
      })),
    };
  }

  private tellSoldOut(names: string[]): void {
    const message =
      names.length === 1
        ? `${names[0]} ${this.t('productNowOutOfStock')}`
        : `${names.length} ${this.t('productsNowOutOfStock')}`;
    this.notifications.showToast(message, 'critical');
  }

  private fail(error: unknown): void {
    if (error instanceof ApiError && isAboutStock(error)) return this.refuseForStock(error);
    this.error.set(this.reasonOf(error));
  }

  private reasonOf(error: unknown): string {
    if (!(error instanceof ApiError)) {
      console.error(error);
      return this.t('saleNotQueued');
    }
    if (error.status === 401) return this.t('sessionExpired');
    if (error.status === 0) return this.t('saleMaybeRecorded');
    if (error.code === 'EXCHANGE_RATE_NOT_SET') return this.t('exchangeRateNotSetError');
    return errorText(error, this.t('failedToCreateSale'));
  }

  /** The cashier goes back to the cart, which knows the stock of this moment. */
  private refuseForStock({ code, body }: ApiError): void {
    this.isOpen.set(false);
    this.attempts.delete(this.live.cart().id);
    const available = Number(body['available'] ?? NaN);
    const { productId, productName, ingredientName, baseUnit } = body as Partial<
      Record<string, string | number>
    >;
    if (code === 'OPTIMISTIC_LOCK_CONFLICT') this.error.set(this.t('stockConflictMessage'));
    else {
      this.error.set(
        this.t(ingredientName ? 'insufficientStockIngredientMessage' : 'insufficientStockMessage', {
          name: productName ?? '',
          ingredient: ingredientName ?? '',
          available: Number.isFinite(available) ? Math.round(available * 1000) / 1000 : 0,
          unit: this.translation.unitLabel(String(baseUnit ?? '')),
        }).trim(),
      );
    }
    if (!ingredientName && productId && Number.isFinite(available)) {
      this.shelves.setStock(Number(productId), available);
    }
    this.refused.next();
    void this.shelves.poll().then(() => this.refused.next());
  }
}

const isAboutStock = ({ code }: ApiError): boolean =>
  code === 'INSUFFICIENT_STOCK' || code === 'OPTIMISTIC_LOCK_CONFLICT';
