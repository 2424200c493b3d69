import { Component, inject, signal } from '@angular/core';
import { type Product } from '../../domain/records/product.ts';
import { ProductFormDialog } from './product-form/product-form-dialog.ts';
import { ProductService } from './shared/product-service.ts';

/** Opens the product form until the products screen does. */
@Component({
  selector: 'app-dev-products',
  imports: [ProductFormDialog],
  template: `
    <main class="page">
      <div class="buttons">
        <button class="button primary" id="add" (click)="open(null)">Add</button>
        @for (each of ['service', 'goods']; track each) {
          <button class="button" [id]="each" (click)="open(null, $any(each))">{{ each }}</button>
        }
      </div>
      @for (product of products(); track product.id) {
        <div class="row">
          <button class="button" [attr.data-product]="product.name" (click)="open(product)">
            {{ product.name }}
          </button>
        </div>
      }
    </main>
    @if (isOpen()) {
      <app-product-modal
        [mode]="edited() ? 'edit' : 'add'"
        [product]="edited()"
        [variant]="variant()"
        [barcodeEnabled]="variant() !== 'service'"
        (saved)="close()"
        (cancelled)="close()"
      />
    }
  `,
})
export class DevProducts {
  private readonly service = inject(ProductService);
  protected readonly products = signal<readonly Product[]>([]);
  protected readonly isOpen = signal(false);
  protected readonly edited = signal<Product | null>(null);
  protected readonly variant = signal<'full' | 'service' | 'goods'>('full');

  constructor() {
    this.close();
  }

  protected open(product: Product | null, variant: 'full' | 'service' | 'goods' = 'full'): void {
    this.edited.set(product);
    this.variant.set(variant);
    this.isOpen.set(true);
  }

  protected close(): void {
    this.isOpen.set(false);
    this.service.getProducts(0, 50).subscribe(page => this.products.set(page.content));
  }
}
