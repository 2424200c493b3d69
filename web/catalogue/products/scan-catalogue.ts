import { Injectable, computed, inject } from '@angular/core';
import { type LookupProduct } from '../../../domain/records/product.ts';
import { matchScannedCode } from '../../devices/shared/scanned-code.ts';
import { KnownProducts } from '../shared/known-products.ts';

/** All codes of the shop, as they are when one is looked up: another computer may have added or removed some. */
@Injectable()
export class ScanCatalogue {
  private readonly known = inject(KnownProducts);

  readonly products = computed(() => this.known.catalogue().products);

  /** Rejects when the codes can't be read. */
  async find(code: string): Promise<LookupProduct | null> {
    await this.load();
    return matchScannedCode(this.products(), code)?.product ?? null;
  }

  async load(): Promise<void> {
    await this.known.read();
  }
}
