import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type Product, type ProductRequest } from '../../../domain/records/product.ts';
import { newRequestKey } from '../../core/http/request-key.ts';
import { ProductService } from './product-service.ts';

/** Creates the products of one dialog, which provides it. A request whose answer got lost may be sent again. */
@Injectable()
export class ProductCreation {
  private readonly products = inject(ProductService);
  private unanswered = { request: '', idempotencyKey: '' };

  async create(request: ProductRequest): Promise<Product> {
    const text = JSON.stringify(request);
    if (text !== this.unanswered.request) {
      this.unanswered = { request: text, idempotencyKey: newRequestKey() };
    }
    const product = await firstValueFrom(this.products.createProduct(request, this.unanswered));
    this.unanswered = { request: '', idempotencyKey: '' };
    return product;
  }
}
