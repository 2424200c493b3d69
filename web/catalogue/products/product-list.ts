import { Injectable, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { type Product, type ProductKind } from '../../../domain/records/product.ts';
import { type PageResult } from '../../core/http/page-result.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { NotificationService } from '../../core/notifications/notification-service.ts';
import { latest } from '../../core/ui/latest.ts';
import { ProductService } from '../shared/product-service.ts';
import {
  type ListQuery,
  type Selection,
  changeQuery,
  endsSelection,
  filterOf,
  firstQuery,
  searchOf,
  selectedPart,
  withSelected,
} from './list-query.ts';
import { productsTexts } from './texts.ts';

const nothing: PageResult<Product> = { content: [], totalElements: 0, totalPages: 0 };
const NONE: Selection = new Set();

/** The page of products that the screen shows, and what is selected on this and other pages. */
@Injectable()
export class ProductList {
  private readonly service = inject(ProductService);
  private readonly notifications = inject(NotificationService);
  private readonly newestPage = latest();
  private readonly newestIds = latest();
  private readonly t = injectTexts(productsTexts);

  /** Services, goods, or both together. */
  readonly kind: ProductKind | undefined = inject(ActivatedRoute).snapshot.data['productKind'];
  readonly isServices = this.kind === 'service';

  readonly query = signal(firstQuery);
  readonly result = signal(nothing);
  readonly products = computed(() => this.result().content);
  readonly isLoading = signal(true);
  /** Until the first answer there is no list to show. */
  readonly isFirstLoad = signal(true);
  readonly error = signal('');

  readonly selection = signal(NONE);
  readonly selectedPart = computed(() => selectedPart(this.selection(), this.products()));
  readonly isSelectingAll = signal(false);

  change(change: Partial<ListQuery>): void {
    if (endsSelection(change)) this.clearSelection();
    this.query.update(query => changeQuery(query, change));
    this.load();
  }

  load(): void {
    this.isLoading.set(true);
    this.error.set('');
    const { page, size } = this.query();
    this.newestPage(this.service.getProducts(page, size, filterOf(this.query(), this.kind))).subscribe({
      next: result => this.show(result),
      error: () => {
        this.error.set(this.t('failedToLoadProducts'));
        this.endLoading();
      },
    });
  }

  /** Shows at once what the backend has already said about a product. */
  update(id: number, change: Partial<Product>): void {
    this.result.update(result => ({
      ...result,
      content: result.content.map(product => (product.id === id ? { ...product, ...change } : product)),
    }));
  }

  select(ids: Iterable<number>, selected: boolean): void {
    this.selection.update(selection => withSelected(selection, ids, selected));
  }

  selectPage(selected: boolean): void {
    this.select(
      this.products().map(({ id }) => id),
      selected,
    );
  }

  selectAllMatching(): void {
    this.isSelectingAll.set(true);
    this.newestIds(this.service.getMatchingIds(searchOf(this.query(), this.kind))).subscribe({
      next: ids => {
        this.select(ids, true);
        this.isSelectingAll.set(false);
      },
      error: () => {
        this.isSelectingAll.set(false);
        this.notifications.showToast(this.t('failedToLoadProducts'), 'critical');
      },
    });
  }

  /** Also gives up selecting all. */
  clearSelection(): void {
    this.newestIds([]).subscribe();
    this.isSelectingAll.set(false);
    this.selection.set(NONE);
  }

  private show(result: PageResult<Product>): void {
    const lastPage = Math.max(0, result.totalPages - 1);
    if (this.query().page > lastPage) return this.change({ page: lastPage });
    this.result.set(result);
    this.endLoading();
  }

  private endLoading(): void {
    this.isLoading.set(false);
    this.isFirstLoad.set(false);
  }
}
