import { EMPTY, type Observable, expand, map, reduce } from 'rxjs';
import { type Product } from '../../../domain/records/product.ts';
import { type ProductService } from '../shared/product-service.ts';

type Priced = Pick<Product, 'id' | 'pricingCurrency'>;

const PAGE_SIZE = 200;

/** The products of a category, read page after page. */
export function productsOfCategory(service: ProductService, categoryId: number): Observable<Priced[]> {
  const page = (index: number) => service.getProducts(index, PAGE_SIZE, { categoryId });
  return page(0).pipe(
    expand(({ totalPages }, index) => (index + 1 < totalPages ? page(index + 1) : EMPTY)),
    reduce<{ content: Priced[] }, Priced[]>((products, { content }) => [...products, ...content], []),
  );
}

/** Those of the selected products that are still there. */
export function selectedProducts(service: ProductService, ids: readonly number[]): Observable<Priced[]> {
  const wanted = new Set(ids);
  return service
    .getProductsCatalogForLookup()
    .pipe(map(products => products.filter(({ id }) => wanted.has(id))));
}
