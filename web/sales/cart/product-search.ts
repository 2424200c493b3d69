import { latinDigits } from '../../../domain/digits.ts';
import { type LookupProduct } from '../../../domain/records/product.ts';

interface Entry {
  product: LookupProduct;
  text: string;
}

const plain = (text: string): string => latinDigits(text).toLowerCase();

/** Finds products by any part of their text. Whoever types on looks only through what was found so far. */
export class ProductSearch {
  private readonly entries: readonly Entry[];
  private last: { wanted: string; found: readonly Entry[] };

  constructor(products: readonly LookupProduct[], textOf: (product: LookupProduct) => string) {
    this.entries = products.map(product => ({ product, text: plain(textOf(product)) }));
    this.last = { wanted: '', found: this.entries };
  }

  find(text: string): LookupProduct[] {
    const wanted = plain(text).trim();
    const candidates = wanted.startsWith(this.last.wanted) ? this.last.found : this.entries;
    const found = candidates.filter(entry => entry.text.includes(wanted));
    this.last = { wanted, found };
    return found.map(({ product }) => product);
  }
}
