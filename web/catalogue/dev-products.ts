import { Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { type Product } from '../../domain/records/product.ts';
import { ProductFormDialog } from './product-form/product-form-dialog.ts';
import { ScanAddProductDialog } from './scan-add/scan-add-product-dialog.ts';
import { CategoryService } from './shared/category-service.ts';
import { PhotoCaptureDialog, ProductImageService, shrinkPicture } from './shared/pictures.ts';
import { ProductService } from './shared/product-service.ts';
import { BASE_UNITS } from './shared/units.ts';

/** Opens the product form until the products screen does. */
@Component({
  selector: 'app-dev-products',
  imports: [ProductFormDialog, ScanAddProductDialog, PhotoCaptureDialog],
  template: `
    <main class="page">
      <div class="buttons">
        <button class="button primary" id="add" (click)="open(null)">Add</button>
        @for (each of ['scan', 'manual', 'photo']; track each) {
          <button class="button" [id]="each" (click)="scanAdd.set(each)">{{ each }}</button>
        }
        @for (each of ['service', 'goods']; track each) {
          <button class="button" [id]="each" (click)="open(null, $any(each))">{{ each }}</button>
        }
      </div>
      <img id="picture" alt="" [src]="images.urlFor(1)" />
      @for (product of products(); track product.id) {
        <div class="row">
          <button class="button" [attr.data-product]="product.name" (click)="open(product)">
            {{ product.name }}
          </button>
        </div>
      }
    </main>
    @if (scanAdd() === 'photo') {
      <app-photo-capture-modal (captured)="keep($event)" (closed)="scanAdd.set('')" />
    } @else if (scanAdd(); as how) {
      <app-scan-add-product
        [continuous]="how === 'scan'"
        [manual]="how === 'manual'"
        [savedCount]="count()"
        [categories]="categories()"
        [catalog]="catalog()"
        [units]="units"
        (saved)="count.set(count() + 1); how === 'manual' && scanAdd.set(''); close()"
        (closed)="scanAdd.set('')"
      />
    }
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
  protected readonly images = inject(ProductImageService);
  protected readonly units = BASE_UNITS;
  protected readonly scanAdd = signal('');
  protected readonly count = signal(0);
  protected readonly categories = toSignal(inject(CategoryService).getAll(), { initialValue: [] });
  protected readonly catalog = toSignal(this.service.getProductsCatalogForLookup(), { initialValue: [] });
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

  protected async keep(file: File): Promise<void> {
    this.scanAdd.set('');
    this.images.set(1, await shrinkPicture(file)).subscribe();
  }

  protected close(): void {
    this.isOpen.set(false);
    this.service.getProducts(0, 50).subscribe(page => this.products.set(page.content));
  }
}
