import { Injectable, inject, signal } from '@angular/core';
import { type Observable, catchError, defer, firstValueFrom, map, of } from 'rxjs';
import { type LookupProduct } from '../../../domain/records/product.ts';
import { ProductService } from '../../api/product-service.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { whenSignedInAgain } from '../../core/session/signed-in-again.ts';
import { Catalogue } from './catalogue.ts';

interface ProductNews {
  changed: readonly LookupProduct[];
  /** Everything was read anew. */
  isAll: boolean;
  /** What happens after this isn't in it; null where nobody could tell. */
  cursor: number | null;
}

/** The shop's products as all screens share them: each one asks only for what changed since the one before. */
@Injectable({ providedIn: 'root' })
export class KnownProducts {
  private readonly service = inject(ProductService);
  private readonly currency = inject(CurrencyService);

  private readonly known = signal(Catalogue.empty);
  readonly catalogue = this.known.asReadonly();
  /** Newer records than the catalogue's, which doesn't follow the stock. */
  private readonly newer = new Map<number, LookupProduct>();
  private cursor: number | null = null;
  private reading: Promise<unknown> = Promise.resolve();
  /** Another one after all was forgotten. */
  private memory = {};

  constructor() {
    // Whoever signs in next may see other products, or come back to a shop that was restored.
    whenSignedInAgain(() => this.forget());
  }

  /** The next one reads everything anew. */
  forget(): void {
    this.memory = {};
    this.cursor = null;
  }

  /** Whether everything until an answer's `serverTime` is in the catalogue. */
  knows(serverTime: number): boolean {
    return this.cursor !== null && this.cursor >= serverTime;
  }

  /** Everything that can be sold, with what is in stock now. */
  getAll(): Observable<readonly LookupProduct[]> {
    return this.getCatalogue().pipe(map(() => this.all()));
  }

  getCatalogue(): Observable<Catalogue> {
    return defer(() => this.read()).pipe(map(() => this.catalogue()));
  }

  all(): readonly LookupProduct[] {
    const { products } = this.catalogue();
    return this.newer.size ? products.map(product => this.newer.get(product.id) ?? product) : products;
  }

  /** Brings the catalogue up to date. Whoever has just changed something finds it there. */
  read(): Promise<ProductNews> {
    const news = this.reading.then(() => this.readNews());
    this.reading = news.catch(() => {});
    return news;
  }

  add(product: LookupProduct): void {
    this.known.update(catalogue => catalogue.with([product]));
  }

  remove(ids: ReadonlySet<number>): void {
    this.known.update(catalogue => catalogue.without(ids));
  }

  private async readNews(): Promise<ProductNews> {
    const { memory, cursor: since } = this;
    // The cursor first: what changes while the products are on their way is told again.
    const feed = await firstValueFrom(this.service.getStockChanges(since).pipe(catchError(() => of(null))));
    const isSame = since !== null && feed?.changes.length === 0;
    const changed = isSame ? [] : await firstValueFrom(this.service.getProductsForLookup(since));
    await this.currency.learn(changed.flatMap(currenciesOf));
    if (memory !== this.memory) return this.readNews();
    if (since === null) {
      this.newer.clear();
      this.known.set(new Catalogue(changed));
    } else {
      for (const product of changed) this.newer.set(product.id, product);
      this.known.update(catalogue => catalogue.with(changed));
      this.remove(new Set(feed?.changes.flatMap(({ id, deleted }) => (deleted ? id : []))));
    }
    this.cursor = feed?.serverTime ?? null;
    return { changed, isAll: since === null, cursor: this.cursor };
  }
}

const currenciesOf = ({ pricingCurrency, packagings }: LookupProduct): (string | null)[] => [
  pricingCurrency,
  ...packagings.map(({ priceCurrency }) => priceCurrency),
];
