import { Injectable, inject, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type LookupProduct, type Product } from '../../../domain/records/product.ts';
import { matchScannedCode } from '../../devices/shared/scanned-code.ts';
import { KnownProducts } from '../shared/known-products.ts';

/** What is needed of a product to know its codes. */
export type CodedProduct = Pick<LookupProduct, 'id' | 'name' | 'barcode' | 'packagings'>;

/** All codes of the shop, read when the first one is looked up. */
@Injectable()
export class ScanCatalogue {
  private readonly known = inject(KnownProducts);
  private loading: Promise<void> | null = null;

  readonly products = signal<readonly CodedProduct[]>([]);

  /** Rejects when the codes can't be read; the next call tries again. */
  load(): Promise<void> {
    this.loading ??= this.read().catch(error => {
      this.loading = null;
      throw error;
    });
    return this.loading;
  }

  async find(code: string): Promise<CodedProduct | null> {
    await this.load();
    return matchScannedCode(this.products(), code)?.product ?? null;
  }

  remember(saved: readonly Product[]): void {
    const ids = new Set(saved.map(({ id }) => id));
    this.products.update(products => [...products.filter(({ id }) => !ids.has(id)), ...saved]);
  }

  /** After many products have come in by another way. */
  forget(): void {
    this.loading = null;
  }

  private async read(): Promise<void> {
    this.products.set(await firstValueFrom(this.known.getAll()));
  }
}
