import { DOCUMENT, DestroyRef, Injectable, computed, inject, signal } from '@angular/core';
import { catchError, firstValueFrom, of } from 'rxjs';
import { type LookupProduct, type Product } from '../../../domain/records/product.ts';
import { ProductService } from '../../api/product-service.ts';
import { Catalogue } from '../../catalogue/shared/catalogue.ts';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { ConnectionStatusService } from '../../core/connection/connection-status-service.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { whenSignedInAgain } from '../../core/session/signed-in-again.ts';
import { type CartLine, type Shelves } from '../cart/cart.ts';
import { type StockLevels, stockAfter, stockLevels, withChanges, withStockOf } from '../cart/stock.ts';

const POLL_EVERY = 5000;
/** A younger answer about stock is believed without asking again. */
const FRESH_FOR = 1500;

/** What the last screen knew, so that the next one needn't wait: waiters open a table every minute. */
@Injectable({ providedIn: 'root' })
class LastShelves {
  known?: { catalogue: Catalogue; stock: StockLevels; cursor: number | null; productsCursor: number | null };

  constructor() {
    whenSignedInAgain(() => delete this.known);
  }
}

/** What the shop has to sell, kept up to date while the screen that provides it is open. */
@Injectable()
export class LiveShelves {
  private readonly products = inject(ProductService);
  private readonly connection = inject(ConnectionStatusService);
  private readonly currency = inject(CurrencyService);
  private readonly config = inject(ClientConfigService);
  private readonly document = inject(DOCUMENT);
  private readonly last = inject(LastShelves);

  private readonly catalogue = signal(Catalogue.empty);
  private readonly stock = signal<StockLevels>(new Map());
  /** How far this screen knows the stock, and the products themselves. */
  private cursor: number | null = null;
  private productsCursor: number | null = null;
  private lastPollAt = -Infinity;
  private loading: Promise<void> | null = null;
  private polling: Promise<void> | null = null;
  /** A load that failed, or had to wait for the backend, is made up for. */
  private isLoadDue = false;

  /** Whether they are as the backend has them now, or as well known as can be. What the last screen knew is shown before. */
  readonly isLoaded = signal(false);
  readonly hasFailed = signal(false);
  readonly shelves = computed<Shelves>(() => ({
    catalogue: this.catalogue(),
    stock: this.stock(),
    sellsFractions: this.config.isFeatureEnabled('fractionalQuantity'),
  }));

  constructor() {
    void this.begin();
    // Whoever signs in next may see other products, or come back to a shop that was restored.
    whenSignedInAgain(() => void this.load());
    const update = () => void this.update();
    const timer = setInterval(update, POLL_EVERY);
    this.document.addEventListener('visibilitychange', update);
    inject(DestroyRef).onDestroy(() => {
      this.keep();
      clearInterval(timer);
      this.document.removeEventListener('visibilitychange', update);
    });
  }

  /** Reads the catalogue anew; the old one stays until the new one is there. */
  load(): Promise<void> {
    this.productsCursor = null;
    return this.refresh();
  }

  /** Takes over what changed about products since they were read, their prices above all. */
  refresh(): Promise<void> {
    this.isLoadDue = true;
    if (!this.isOnline()) return Promise.resolve();
    this.loading ??= this.readProducts().finally(() => (this.loading = null));
    return this.loading;
  }

  /** Asks about stock again unless the last answer is fresh; true when it did. */
  async recheck(): Promise<boolean> {
    if (!this.canPoll() || performance.now() - this.lastPollAt < FRESH_FOR) return false;
    await this.poll();
    return true;
  }

  async poll(): Promise<void> {
    if (!this.canPoll()) return;
    this.polling = this.readChanges()
      .catch(() => {})
      .finally(() => (this.polling = null));
    await this.polling;
  }

  /** Takes note of a product that was just made; what else is known of it comes with the next answer. */
  add({ category, ...product }: Product): LookupProduct {
    const added: LookupProduct = { ...product, categoryName: category.name, recipeIngredients: [] };
    this.catalogue.update(catalogue => catalogue.with([added]));
    void this.refresh();
    return added;
  }

  /** Takes note of a quantity that the backend named. */
  setStock(id: number, quantity: number): void {
    this.stock.update(stock => new Map(stock).set(id, { quantity, isTracked: true }));
  }

  /** Takes off what was sold without the backend. */
  takeOff(lines: readonly CartLine[]): void {
    this.stock.set(stockAfter(this.shelves(), lines));
  }

  private async begin(): Promise<void> {
    const { known } = this.last;
    if (!known) return this.load();
    this.catalogue.set(known.catalogue);
    this.stock.set(known.stock);
    this.cursor = known.cursor;
    this.productsCursor = known.productsCursor;
    // What was deleted comes only with the stock.
    await this.poll();
    await this.refresh();
    if (this.isLoaded()) return;
    // The shop's computer doesn't answer: selling goes on with what is known.
    this.isLoaded.set(true);
    this.hasFailed.set(false);
  }

  private keep(): void {
    const { cursor, productsCursor } = this;
    const [catalogue, stock] = [this.catalogue(), this.stock()];
    if (productsCursor !== null) this.last.known = { catalogue, stock, cursor, productsCursor };
  }

  private async update(): Promise<void> {
    if (this.document.hidden) return;
    await (this.isLoadDue ? this.refresh() : this.poll());
  }

  private isOnline(): boolean {
    return this.connection.getCurrentStatus().isOnline;
  }

  private canPoll(): boolean {
    return this.isOnline() && this.cursor !== null && !this.polling && !this.loading;
  }

  private async readProducts(): Promise<void> {
    const since = this.productsCursor;
    try {
      // The cursor first: what changes while the products are on their way is told again.
      const feed = await firstValueFrom(this.products.getStockChanges(null).pipe(catchError(() => of(null))));
      const products = await firstValueFrom(this.products.getProductsForLookup(since));
      await this.currency.learn(products.flatMap(currenciesOf));
      if (since === null) this.show(new Catalogue(products), stockLevels(products), feed?.serverTime ?? null);
      else this.show(this.catalogue().with(products), withStockOf(this.stock(), products), this.cursor);
      this.productsCursor = feed?.serverTime ?? null;
      this.isLoadDue = !feed;
      this.hasFailed.set(false);
    } catch {
      this.hasFailed.set(true);
    }
  }

  private show(catalogue: Catalogue, stock: StockLevels, cursor: number | null): void {
    this.catalogue.set(catalogue);
    this.stock.set(stock);
    this.cursor = cursor;
    this.lastPollAt = performance.now();
    this.isLoaded.set(true);
  }

  private async readChanges(): Promise<void> {
    try {
      const { serverTime, changes } = await firstValueFrom(this.products.getStockChanges(this.cursor));
      this.cursor = serverTime;
      const gone = new Set(changes.filter(({ deleted }) => deleted).map(({ id }) => id));
      if (changes.length) this.stock.update(stock => withChanges(stock, changes));
      if (gone.size) this.catalogue.update(catalogue => catalogue.without(gone));
      if (changes.some(({ id, created }) => created && !this.catalogue().get(id))) void this.refresh();
    } finally {
      this.lastPollAt = performance.now();
    }
  }
}

const currenciesOf = ({ pricingCurrency, packagings }: LookupProduct): (string | null)[] => [
  pricingCurrency,
  ...packagings.map(({ priceCurrency }) => priceCurrency),
];
