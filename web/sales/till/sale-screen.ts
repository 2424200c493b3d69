import {
  Component,
  DestroyRef,
  Injector,
  afterNextRender,
  computed,
  effect,
  inject,
  signal,
} from '@angular/core';
import { outputFromObservable, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { LucideLock, LucidePlus } from '@lucide/angular';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { platformKind } from '../../core/environment/environment.ts';
import { TranslationService, injectTexts } from '../../core/i18n/translation-service.ts';
import { OverlayStack } from '../../core/overlay/overlay-stack.ts';
import { PermissionsService } from '../../core/session/permissions-service.ts';
import { CameraButton } from '../../devices/shared/camera-button.ts';
import { CameraScannerService } from '../../devices/shared/camera-scanner-service.ts';
import { QuickActionService } from '../../frame/shared/quick-action-service.ts';
import { addLine, removeLine } from '../cart/cart.ts';
import { addCustomItem } from '../cart/put.ts';
import { LiveShelves } from '../shared/live-shelves.ts';
import { BelowCostDialog } from './below-cost-dialog.ts';
import { CartRow } from './cart-row.ts';
import { CartTabs } from './cart-tabs.ts';
import { Checkout } from './checkout.ts';
import { CheckoutDialog } from './checkout-dialog.ts';
import { FinishedDialog } from './finished-dialog.ts';
import { type Cell, moveInGrid } from './grid-keys.ts';
import { LineTotalDialog } from './line-total-dialog.ts';
import { LiveCart } from './live-cart.ts';
import { OpenCarts } from './open-carts.ts';
import { SaleOptions } from './sale-options.ts';
import { ScanBar } from './scan-bar.ts';
import { Scans } from './scans.ts';
import { tillTexts } from './texts.ts';
import { TillCamera } from './till-camera.ts';
import { TotalsPanel } from './totals-panel.ts';

/** The till: fills a cart and sells it. */
@Component({
  selector: 'app-add-sale',
  imports: [
    BelowCostDialog,
    CameraButton,
    CartRow,
    CartTabs,
    CheckoutDialog,
    FinishedDialog,
    LineTotalDialog,
    LucideLock,
    LucidePlus,
    SaleOptions,
    ScanBar,
    TillCamera,
    TotalsPanel,
  ],
  providers: [LiveShelves, LiveCart, OpenCarts, Checkout, Scans],
  templateUrl: './sale-screen.html',
  styleUrl: './sale-screen.css',
  host: { class: 'touch', 'data-help': 'sale-form', '(document:keydown)': 'onKey($event)' },
})
export class SaleScreen {
  protected readonly live = inject(LiveCart);
  protected readonly shelves = inject(LiveShelves);
  protected readonly carts = inject(OpenCarts);
  protected readonly checkout = inject(Checkout);
  protected readonly scans = inject(Scans);
  private readonly config = inject(ClientConfigService);
  private readonly permissions = inject(PermissionsService);
  private readonly translation = inject(TranslationService);
  private readonly stack = inject(OverlayStack);
  private readonly injector = inject(Injector);

  /** After every sale, recorded or queued. */
  readonly saleCompleted = outputFromObservable(this.checkout.sold);

  protected readonly t = injectTexts(tillTexts);
  protected readonly isPhoneApp = platformKind() === 'android';
  protected readonly hasScanner = computed(() => this.config.isFeatureEnabled('barcode'));
  protected readonly keys = [
    ['F2', 'kbAddItem'],
    ['Ctrl F', 'kbSearch'],
    ['F6', 'kbMiscItem'],
    ['F7', 'kbHoldSale'],
    ['F8', 'kbNextSale'],
    ['F9', 'kbCheckout'],
    ['Ctrl 1–5', 'kbGoToSale'],
    ['← → ↑ ↓', 'kbMoveFields'],
    ['Esc', 'kbClose'],
  ] as const;

  private readonly camera = inject(CameraScannerService);
  protected readonly isCameraOpen = signal(false);
  /** Why there is no camera button; told in the phone app only, where everybody expects one. */
  protected readonly cameraNotice =
    this.isPhoneApp && this.camera.blocker ? this.camera.blockerMessageKey(this.camera.blocker) : null;

  /** The line whose total is being chosen. */
  protected readonly calculated = signal<number | null>(null);

  private readonly shortcuts: Readonly<Record<string, (() => void) | undefined>> = {
    F2: () => this.goToNextProduct(),
    F6: () => this.addCustomItem(),
    F7: () => this.carts.holdAndStartNew(),
    F8: () => this.carts.switchToNext(),
    F9: () => this.live.soldCount() && this.checkout.open(),
  };

  constructor() {
    const newSale = inject(QuickActionService).on('newSale', () => this.search());
    inject(DestroyRef).onDestroy(() => newSale.unsubscribe());
    this.takeCodesOfAddress();
    this.checkout.refused.pipe(takeUntilDestroyed()).subscribe(() => this.showShortLine());
    effect(() => {
      const line = this.scans.lastLine();
      if (line) this.afterRender(() => this.showLine(line.id));
    });
  }

  /** Opens the list of products for the first empty line, or for a new one. */
  protected goToNextProduct(): void {
    const isEmpty = ({ productId }: { productId: number | null }) => productId === null;
    if (!this.live.cart().lines.some(isEmpty)) this.live.change(cart => addLine(cart));
    const index = this.live.cart().lines.findIndex(isEmpty);
    this.focus(`custom-select-${index}`, field => field.click());
  }

  protected goTo(field: 'qty' | 'price' | 'product', index: number): void {
    if (field === 'product') this.goToNextProduct();
    else this.focus(`${field === 'qty' ? 'qty-input' : 'sell-price'}-${index}`);
  }

  protected goToQuantity(lineId: number): void {
    this.goTo(
      'qty',
      this.live.cart().lines.findIndex(({ id }) => id === lineId),
    );
  }

  protected onKey(event: KeyboardEvent): void {
    const cells = () => this.live.cart().lines.map(({ productId }) => this.cellsOf(productId));
    if (moveInGrid(event, cells(), this.translation.language() === 'ar')) return;
    if ((event.ctrlKey || event.metaKey) && !event.altKey) return this.onControlKey(event);
    const shortcut = this.shortcuts[event.key];
    if (shortcut) event.preventDefault();
    if (this.stack.isOpen()) return;
    shortcut?.();
    if (event.key === 'Delete' && !(event.target as Element).matches('input, textarea, select')) {
      this.live.change(cart => removeLine(cart, cart.lines.at(-1)!.id));
    }
  }

  private onControlKey(event: KeyboardEvent): void {
    const slot = /^(?:Digit)?([1-5])$/.exec(event.code)?.[1] ?? /^[1-5]$/.exec(event.key)?.[0];
    const isSearch = event.code === 'KeyF';
    if (this.stack.isOpen() || (!slot && !isSearch)) return;
    event.preventDefault();
    if (slot) this.carts.switchToSlot(Number(slot));
    else this.search();
  }

  private search(): void {
    const bar = document.querySelector<HTMLElement>('.barcode-bar-input');
    if (bar) bar.focus();
    else this.goToNextProduct();
  }

  private cellsOf(productId: number | null): Cell[] {
    if (productId === null) return ['product', 'qty'];
    const isCustom = this.live.shelves().catalogue.get(productId)?.system;
    return isCustom && this.permissions.hasPermission('SHOW_COSTS')
      ? ['product', 'misccost', 'qty', 'price']
      : ['product', 'qty', 'price'];
  }

  private addCustomItem(): void {
    const { customItem } = this.live.shelves().catalogue;
    if (!customItem) return this.checkout.error.set(this.t('miscItemMissing'));
    this.live.change(cart => addCustomItem(cart, customItem));
    this.focus(`misc-name-${this.live.cart().lines.length - 1}`);
  }

  private showLine(lineId: number): void {
    const index = this.live.cart().lines.findIndex(({ id }) => id === lineId);
    document.getElementById(`item-row-${index}`)?.scrollIntoView({ block: 'nearest' });
  }

  private showShortLine(): void {
    this.afterRender(() =>
      document.querySelector('app-cart-row .over')?.scrollIntoView({ block: 'center', behavior: 'smooth' }),
    );
  }

  /** Codes scanned on pages that have no use for them come in the address. */
  private takeCodesOfAddress(): void {
    const router = inject(Router);
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe(query => {
        const code = query.get('barcode');
        if (!code) return;
        void this.scans.take(code);
        const queryParams = { barcode: null };
        void router.navigate([], { queryParams, queryParamsHandling: 'merge', replaceUrl: true });
      });
  }

  private focus(id: string, how = (field: HTMLElement) => field.focus()): void {
    this.afterRender(() => {
      const field = document.getElementById(id);
      if (field) how(field);
    });
  }

  private afterRender(action: () => void): void {
    afterNextRender(action, { injector: this.injector });
  }
}
