import { Component, ElementRef, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import { Icon } from '../../core/ui/icon.ts';
import { type LookupProduct, type ProductKind } from '../../../domain/records/product.ts';
import { isMadeOnDemand } from '../../../domain/recipes.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { TranslationService, injectTexts } from '../../core/i18n/translation-service.ts';
import { OverlayStack } from '../../core/overlay/overlay-stack.ts';
import { ShopProfileService } from '../../core/shop/shop-profile-service.ts';
import { packagingOf, productMeant } from '../cart/catalogue.ts';
import { priceToBase } from '../cart/prices.ts';
import { Availability, inStockFirst } from '../cart/stock.ts';
import { LiveCart } from './live-cart.ts';
import { Scans } from './scans.ts';
import { tillTexts } from './texts.ts';

/** A little more than is in sight; the rest comes as the list is scrolled. */
const FIRST_ROWS = 7;
const MORE_ROWS = 40;
/** How far up from the first entry leads. */
const ROWS_AROUND = 80;

/** The kind that was chosen last counts for every line. */
const kind = signal<ProductKind | undefined>(undefined);

/** Finds a product for a line of the cart: what is in stock comes first. */
@Component({
  selector: 'app-product-list',
  imports: [Icon],
  templateUrl: './product-list.html',
  styleUrl: './product-list.css',
  host: { class: 'menu' },
})
export class ProductList {
  /** The row of the cart, from 0. */
  readonly index = input.required<number>();
  readonly selectedId = input.required<number | null>();
  readonly picked = output<LookupProduct>();

  private readonly live = inject(LiveCart);
  private readonly scans = inject(Scans);
  private readonly stack = inject(OverlayStack);
  private readonly currency = inject(CurrencyService);
  private readonly translation = inject(TranslationService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly t = injectTexts(tillTexts);
  protected readonly hasKinds = inject(ShopProfileService).splitServicesAndGoods;
  protected readonly kind = kind;
  protected readonly kinds = [
    [undefined, 'all'],
    ['service', 'navServices'],
    ['goods', 'kindGoods'],
  ] as const;

  protected readonly text = signal('');
  /** What the other lines leave. */
  private readonly available = computed(
    () => new Availability(this.live.shelves(), this.live.cart().lines.toSpliced(this.index(), 1)),
  );
  protected readonly found = computed(() =>
    this.live.shelves().catalogue.search(this.text(), this.hasKinds ? this.kind() : undefined),
  );
  private readonly limit = linkedSignal({ source: this.found, computation: () => FIRST_ROWS });
  protected readonly rows = computed(() =>
    inStockFirst(this.found(), this.available(), this.limit()).map(product => ({
      product,
      isOut: this.available().units(product) <= 0,
    })),
  );
  protected readonly highlighted = linkedSignal({ source: this.text, computation: () => -1 });

  constructor() {
    // No listeners in the template: they would check every line of the cart at every key.
    this.element.addEventListener('keydown', event => this.onKey(event));
    this.element.addEventListener('input', ({ target }) => this.text.set((target as HTMLInputElement).value));
  }

  protected chooseKind(chosen: ProductKind | undefined): void {
    this.kind.set(chosen);
    this.highlighted.set(0);
  }

  protected price(product: LookupProduct): string {
    const packaging = packagingOf(product);
    const price = { price: packaging?.retailPrice ?? 0, currency: packaging?.priceCurrency ?? null };
    return this.currency.format(priceToBase(this.live.money(), price));
  }

  protected stock(product: LookupProduct, isOut: boolean): string {
    if (isOut) return this.t('outOfStock');
    const unit = this.translation.unitLabel(product.baseUnit) || this.t('piece');
    const left = this.available().units(product);
    if (left === Infinity) return '';
    if (isMadeOnDemand(product)) return `${left} ${unit} ${this.t('recipeAvailableFromIngredients')}`;
    return `${this.live.shelves().stock.get(product.id)?.quantity ?? 0} ${unit}`;
  }

  protected onScroll({ scrollTop, clientHeight, scrollHeight }: HTMLElement): void {
    if (scrollTop + 2 * clientHeight > scrollHeight) this.limit.update(limit => limit + MORE_ROWS);
  }

  private onKey(event: KeyboardEvent): void {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (step) {
      event.preventDefault();
      this.move(step);
    }
    if (event.key === 'Enter' && event.target instanceof HTMLInputElement) {
      event.preventDefault();
      const chosen = this.rows()[this.highlighted()]?.product ?? productMeant(this.text(), this.found());
      if (chosen) this.pick(chosen);
      else this.takeScan();
    }
  }

  protected pick(product: LookupProduct): void {
    if (this.available().units(product) > 0) this.picked.emit(product);
  }

  /** What was scanned here goes where all scans go. */
  private takeScan(): void {
    const code = this.scans.codeIn(this.text());
    if (!this.scans.find(code)) return;
    this.stack.dismissTop();
    void this.scans.take(code);
  }

  private move(step: number): void {
    const from = this.highlighted();
    if (from <= 0 && step < 0) this.limit.update(limit => Math.max(limit, ROWS_AROUND));
    const count = this.rows().length;
    this.highlighted.set(from < 0 && step < 0 ? count - 1 : count ? (from + step + count) % count : -1);
    requestAnimationFrame(() =>
      this.element.querySelector('[aria-selected=true]')?.scrollIntoView({ block: 'nearest' }),
    );
  }
}
