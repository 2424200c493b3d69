import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type Product, type ProductRequest } from '../../../domain/records/product.ts';
import { ProductService } from '../../api/product-service.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { ProductWriter } from '../shared/product-writer.ts';
import { changesOver } from './changes.ts';
import { type ProductDraft, draftOf } from './draft.ts';
import { openingCorrection, priceChanges, productRequest } from './request.ts';

/** Everything that was on the form when it was sent. */
export interface Submission {
  draft: ProductDraft;
  cost: number;
  /** The price lists on the form. */
  lists: readonly number[];
}

@Injectable()
export class ProductSaver {
  private readonly products = inject(ProductService);
  private readonly writer = inject(ProductWriter);
  private readonly currency = inject(CurrencyService);

  /** Fails when the product isn't saved. `isPriced` is false when it is, but not all of its prices. */
  async save({ draft, cost, lists }: Submission): Promise<{ product: Product; isPriced: boolean }> {
    const request = productRequest(draft, cost);
    const saved = draft.product
      ? await this.update(draft, draft.product.id, request)
      : await this.writer.create(request);
    const currency = draft.pricingCurrency ?? this.currency.getBaseCurrency();
    // New units have their ids only now.
    const changes = priceChanges(draft, saved.packagings, lists, currency);
    if (!changes.length) return { product: saved, isPriced: true };
    const isPriced = await this.writer.storePrices(changes);
    const product = await firstValueFrom(this.products.getProductById(saved.id)).catch(() => saved);
    return { product, isPriced };
  }

  private async update(draft: ProductDraft, id: number, request: ProductRequest): Promise<Product> {
    const correction = openingCorrection(draft, request, this.currency.getRateValue());
    if (correction) {
      const answer = this.products.correctOpeningStock(id, correction);
      await firstValueFrom(answer, { defaultValue: undefined });
    }
    const now = await firstValueFrom(this.products.getProductById(id));
    const asOnForm = (product: Product) => productRequest(draftOf(draft, product), product.costPrice ?? 0);
    const changes = changesOver(request, asOnForm(draft.product!), asOnForm(now));
    return firstValueFrom(this.products.updateProduct(id, changes));
  }
}
