import { type Observable, map } from 'rxjs';
import { type Product } from '../../../domain/records/product.ts';
import { type ProductService } from '../../api/product-service.ts';
import { allPages } from '../../core/http/all-pages.ts';
import { type KnownProducts } from '../shared/known-products.ts';

type Priced = Pick<Product, 'id' | 'pricingCurrency'>;

const PAGE_SIZE = 200;

/** The products of a category, read page after page. */
export function productsOfCategory(service: ProductService, categoryId: number): Observable<Priced[]> {
  return allPages(page => service.getProducts(page, PAGE_SIZE, { categoryId }));
}

/** Those of the selected products that are still there. */
export function selectedProducts(known: KnownProducts, ids: readonly number[]): Observable<Priced[]> {
  const wanted = new Set(ids);
  return known.getAll().pipe(map(products => products.filter(({ id }) => wanted.has(id))));
}
