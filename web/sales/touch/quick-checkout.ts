import { Injectable, computed, effect, inject, signal, untracked } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type Sale, type SaleRequest } from '../../../domain/records/sale.ts';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { TranslationService, injectTexts } from '../../core/i18n/translation-service.ts';
import { NotificationService } from '../../core/notifications/notification-service.ts';
import { ReceiptPrintService } from '../../printing/shared/receipt-print-service.ts';
import { KitchenSettingsService } from '../../settings/shared/kitchen-settings-service.ts';
import { type Cart, soldLines } from '../cart/cart.ts';
import { saleRequest } from '../cart/sale-request.ts';
import { type Settlement, type Terms } from '../cart/settlement.ts';
import { type Summary, hasAllPrices, summarise } from '../cart/summary.ts';
import { LiveCart } from '../selling/live-cart.ts';
import { LiveShelves } from '../selling/live-shelves.ts';
import { injectSaleRefusals, isAboutStock } from '../selling/sale-refusals.ts';
import { SaleService, isQueued } from '../selling/sale-service.ts';
import { SaleShift } from '../selling/sale-shift.ts';
import { QuickCart } from './quick-cart.ts';
import { touchTexts } from './texts.ts';
import { TouchCheckout } from './touch-checkout.ts';
import { Visit } from './visit.ts';

let carts = 0;
const newCartId = (): string => `quick_${Date.now()}_${++carts}`;

/** From the cart of the quick sale to a recorded sale, with its ticket and receipt. */
@Injectable()
export class QuickCheckout {
  private readonly live = inject(LiveCart);
  private readonly cart = inject(QuickCart);
  private readonly visit = inject(Visit);
  private readonly shelves = inject(LiveShelves);
  private readonly sales = inject(SaleService);
  private readonly shift = inject(SaleShift);
  private readonly printing = inject(ReceiptPrintService);
  private readonly config = inject(ClientConfigService);
  private readonly notifications = inject(NotificationService);
  private readonly translation = inject(TranslationService);
  private readonly t = injectTexts(touchTexts);
  private readonly explain = injectSaleRefusals();
  private hasKitchen = false;

  private readonly summary = computed(() => summarise(this.live.cart(), this.shelves.shelves()));
  readonly panel = new TouchCheckout({
    lines: this.summary,
    takesClient: 'always',
    check: () => this.check(),
    send: (terms, settlement) => this.send(terms, settlement),
    explain: error => this.fail(error),
  });
  /** Goes up with every sale. */
  readonly soldCount = signal(0);

  constructor() {
    inject(KitchenSettingsService)
      .get()
      .then(
        ({ enabled }) => (this.hasKitchen = enabled),
        () => {},
      );
    this.startAnew();
    // What is scanned or tapped while the money is counted belongs to nobody's order.
    effect(() => this.live.isFrozen.set(this.panel.stage() !== null));
    effect(() => {
      if (!this.live.soldCount()) untracked(() => this.onEmptied());
    });
  }

  private onEmptied(): void {
    // The next customer may buy just the same.
    this.live.attempt().forget();
    if (!this.panel.stage()) this.panel.resetDiscount();
  }

  /** An empty cart. */
  startAnew(): void {
    this.cart.forgetOffers();
    this.live.start({ id: newCartId(), slot: 1 });
  }

  /** What is wrong with the cart; empty when it can be sold. */
  private check(): string {
    const cart = this.live.cart();
    if (this.shift.isMissing()) return this.t('noOpenShiftError');
    if (!hasAllPrices(this.summary())) return this.t('priceMissing');
    // What is missing may be what this very sale took, before its answer got lost; the backend knows.
    const isShort = soldLines(cart).some(line => this.live.isShort(line));
    return isShort && !this.live.attempt().mayBeRecorded() ? this.t('saleQtyExceedsStock') : '';
  }

  private async send(terms: Terms, settlement: Settlement): Promise<Sale> {
    const cart: Cart = { ...this.live.cart(), ...terms };
    const summary = this.summary();
    const sale = await this.shift.sell(shiftId =>
      firstValueFrom(
        this.sales.createSale(this.requestFor(cart, summary, settlement, shiftId), this.live.attempt(), {
          isPaidInFull: !settlement.shortfall,
        }),
      ),
    );
    this.follow(cart, summary, sale);
    return sale;
  }

  private requestFor(
    cart: Cart,
    summary: Summary,
    settlement: Settlement,
    shiftId: number | undefined,
  ): SaleRequest {
    const request = saleRequest(cart, summary, settlement, {
      language: this.translation.getCurrentLanguageValue(),
      shiftId,
      hasCommissions: this.config.isFeatureEnabled('commissions'),
      now: new Date(),
    });
    const visit = this.visit.current();
    return {
      ...request,
      clientId: request.clientId ?? visit?.clientId ?? undefined,
      appointmentId: visit?.appointmentId,
    };
  }

  /** Nothing of this keeps the client waiting. */
  private follow(cart: Cart, summary: Summary, sale: Sale): void {
    if (isQueued(sale)) this.shelves.takeOff(soldLines(cart));
    if (this.hasKitchen) void this.tellKitchen(summary, sale);
    void this.printReceipt(sale);
    void this.visit.close(sale);
    this.live.isFrozen.set(false);
    this.startAnew();
    this.soldCount.update(count => count + 1);
    void this.shelves.refresh();
    this.notifications.refreshSummary();
  }

  private async tellKitchen(summary: Summary, sale: Sale): Promise<void> {
    const { catalogue } = this.shelves.shelves();
    const lines = summary.map(({ line, name, unit, quantity }) => ({
      ...{ productName: name, quantity, sentQuantity: 0 },
      packagingName: (catalogue.get(line.productId)?.packagings.length ?? 0) > 1 ? unit : null,
    }));
    const number = isQueued(sale) ? null : sale.id;
    const isTold = await this.printing.printKitchenTicket(this.t('takeawayLabel'), lines, number);
    if (isTold) return;
    const again = { label: this.t('tryAgain'), run: () => void this.tellKitchen(summary, sale) };
    this.notifications.showToast(this.t('sendToKitchenFailed'), 'critical', undefined, again);
  }

  /** A sale that waits to be sent has nothing yet that a receipt could list. */
  private async printReceipt(sale: Sale): Promise<void> {
    if (!isQueued(sale) && (await this.printing.printWithoutPreviewEnabled()))
      await this.printing.print(sale);
  }

  private fail(error: unknown): string {
    if (isAboutStock(error)) void this.shelves.poll();
    return this.explain(error);
  }
}
