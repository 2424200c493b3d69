import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type PriceList } from '../../../../domain/records/priceList.ts';
import { type Product } from '../../../../domain/records/product.ts';
import { CurrencyService } from '../../../core/currency/currency-service.ts';
import { newRequestKey } from '../../../core/http/request-key.ts';
import { PriceWriter } from '../../shared/price-writer.ts';
import { ProductService } from '../../shared/product-service.ts';
import { type BatchRow, priceChanges, productRequest } from './batch-rows.ts';

/** Saves the rows of one dialog, which provides it. */
@Injectable()
export class BatchSaver {
  private readonly products = inject(ProductService);
  private readonly prices = inject(PriceWriter);
  private readonly currency = inject(CurrencyService);
  /** A row whose answer got lost is sent again under the same key, so that it can't make a second product. */
  private readonly sent = new Map<number, { request: string; idempotencyKey: string }>();

  create(row: BatchRow): Promise<Product> {
    const request = productRequest(row);
    const text = JSON.stringify(request);
    const earlier = this.sent.get(row.key);
    const sent = earlier?.request === text ? earlier : { request: text, idempotencyKey: newRequestKey() };
    this.sent.set(row.key, sent);
    return firstValueFrom(this.products.createProduct(request, sent));
  }

  /** Answers whether all prices of the row were stored. */
  storePrices(row: BatchRow, product: Product, lists: readonly PriceList[]): Promise<boolean> {
    const packagingId = product.packagings[0]!.id;
    return this.prices.store(priceChanges(row, packagingId, lists, this.currency.getBaseCurrency()));
  }
}
