import { Injectable, computed, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { normalizeName } from '../../../domain/names.ts';
import { type Category } from '../../../domain/records/category.ts';
import { type Product, type ProductRequest } from '../../../domain/records/product.ts';
import { CategoryService } from '../../api/category-service.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { Attempt } from '../../core/http/attempt.ts';
import { TranslationService } from '../../core/i18n/translation-service.ts';
import { ORDINARY } from '../shared/price-change.ts';
import { ProductWriter } from '../shared/product-writer.ts';

/**
 * Creates the products that a dialog suggests, with their categories and prices. It remembers what it created, so a row
 * that failed half-way is only completed when it is sent again. A dialog provides it together with `ProductWriter`.
 */
@Injectable()
export class BulkCreation {
  private readonly writer = inject(ProductWriter);
  private readonly categories = inject(CategoryService);
  private readonly currency = inject(CurrencyService);
  private readonly translation = inject(TranslationService);

  private readonly newCategories: Category[] = [];
  private readonly products = new Map<number, Product>();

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
    return this.products.size;
  }

  isCreated(row: number): boolean {
    return this.products.has(row);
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
    const attempt = new Attempt(`category-${newName}`);
    const created = await firstValueFrom(this.categories.create({ name: newName }, attempt));
    this.newCategories.push(created);
    return created.id;
  }

  /**
   * `prices` are those of the packagings, typed in the currency that `symbol` names. Answers whether they were stored;
   * fails when there is no product.
   */
  async create(row: number, request: ProductRequest, prices: readonly (number | null)[]): Promise<boolean> {
    const product = this.products.get(row) ?? (await this.writer.create(request, row));
    this.products.set(row, product);
    const currency = this.currency.getBaseCurrency();
    const changes = product.packagings.flatMap(({ id }, at) => {
      const price = prices[at] ?? 0;
      return price > 0 ? [{ list: ORDINARY, packagingId: id, price: this.inBase(price), currency }] : [];
    });
    return this.writer.storePrices(changes);
  }

  private inBase(price: number): number {
    return this.currency.roundForBaseStorage(
      this.currency.currencyToProductPrice(price, null, this.typedIn()),
    );
  }
}
