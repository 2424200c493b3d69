import { Injectable, computed, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { normalizeName } from '../../../domain/names.ts';
import { type Category } from '../../../domain/records/category.ts';
import { type PriceList } from '../../../domain/records/priceList.ts';
import { type Packaging, type Product, type ProductRequest } from '../../../domain/records/product.ts';
import { CategoryService } from '../../catalogue/shared/category-service.ts';
import { PriceListService } from '../../catalogue/shared/price-list-service.ts';
import { ProductService } from '../../catalogue/shared/product-service.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { newRequestKey } from '../../core/http/request-key.ts';
import { TranslationService } from '../../core/i18n/translation-service.ts';

/** What is typed beside a suggestion, in the currency that `BulkCreation.symbol` names. */
export interface TypedPrices {
  unit: number | null;
  pack?: number | null;
}

/** How far a row has come. */
interface Progress {
  request: string;
  /** Lets the backend recognise a request whose answer got lost. */
  idempotencyKey: string;
  product?: Product;
  prices: Map<number, number>;
}

/**
 * Creates the products that a dialog suggests, with their categories and prices. It remembers what it created, so a row
 * that failed half-way is only completed when it is sent again. Each dialog provides its own.
 */
@Injectable()
export class BulkCreation {
  private readonly products = inject(ProductService);
  private readonly priceLists = inject(PriceListService);
  private readonly categories = inject(CategoryService);
  private readonly currency = inject(CurrencyService);
  private readonly translation = inject(TranslationService);

  private readonly newCategories: Category[] = [];
  private readonly progress = new Map<number, Progress>();
  private defaultList?: PriceList;

  /** A currency without a rate can't be converted: prices are typed in the base currency then. */
  private readonly typedIn = computed(() => {
    const mode = this.currency.getModeValue();
    return this.currency.rateFor(mode) > 0 ? mode : this.currency.getBaseCurrency();
  });
  readonly symbol = computed(() => {
    const isArabic = this.translation.language() === 'ar';
    const code = this.typedIn();
    return code === 'SYP' && !isArabic ? 'LS' : this.currency.currencySymbol(code, isArabic);
  });

  /** How many products exist by now. */
  get created(): number {
    return [...this.progress.values()].filter(({ product }) => product).length;
  }

  isCreated(row: number): boolean {
    return !!this.progress.get(row)?.product;
  }

  /** The category that goes by one of the names, else `other`, else a new one. */
  async categoryId(
    existing: readonly Category[],
    names: readonly string[],
    newName: string,
    other?: Category,
  ): Promise<number> {
    const wanted = names.map(normalizeName);
    const found = [...existing, ...this.newCategories].find(({ name }) =>
      wanted.includes(normalizeName(name)),
    );
    if (found ?? other) return (found ?? other)!.id;
    const created = await firstValueFrom(this.categories.create({ name: newName }));
    this.newCategories.push(created);
    return created.id;
  }

  async create(row: number, request: ProductRequest, prices: TypedPrices): Promise<void> {
    const progress = this.progressOf(row, request);
    progress.product ??= await firstValueFrom(this.products.createProduct(request, progress));
    const { packagings } = progress.product;
    const unit = packagings.find(({ conversionFactor }) => conversionFactor === 1) ?? packagings[0];
    const pack = packagings.find(({ conversionFactor }) => conversionFactor > 1);
    await this.setPrice(progress, unit, prices.unit);
    await this.setPrice(progress, pack, prices.pack);
  }

  private progressOf(row: number, request: ProductRequest): Progress {
    const text = JSON.stringify(request);
    const earlier = this.progress.get(row);
    if (earlier?.product || earlier?.request === text) return earlier;
    const progress = { request: text, idempotencyKey: newRequestKey(), prices: new Map() };
    this.progress.set(row, progress);
    return progress;
  }

  private async setPrice(
    { prices }: Progress,
    packaging: Packaging | undefined,
    price: number | null | undefined,
  ): Promise<void> {
    if (!packaging || !price || price < 0 || prices.get(packaging.id) === price) return;
    this.defaultList ??= await this.findDefaultList();
    if (!this.defaultList) return;
    const currency = this.currency.getBaseCurrency();
    const typedIn = this.typedIn();
    const basePrice = this.currency.displayToBaseValue(
      price,
      currency,
      typedIn,
      this.currency.rateFor(typedIn),
    );
    const request = { packagingId: packaging.id, price: basePrice, currency };
    await firstValueFrom(this.priceLists.upsertPackagingPrice(this.defaultList.id, request));
    prices.set(packaging.id, price);
  }

  private async findDefaultList(): Promise<PriceList | undefined> {
    const lists = await firstValueFrom(this.priceLists.getAll());
    return lists.find(list => list.isDefault) ?? lists[0];
  }
}
