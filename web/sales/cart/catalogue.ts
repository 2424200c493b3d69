import { type LookupProduct, type Packaging, type ProductKind } from '../../../domain/records/product.ts';

const byName = new Intl.Collator(undefined, { sensitivity: 'base' }).compare;

const searchText = ({ id, name, barcode, categoryName }: LookupProduct): string =>
  `${name}\n${id}\n${barcode ?? ''}\n${categoryName}`.toLowerCase();

/** What the shop sells, by name. Stock changes all the time and is kept apart, in `StockLevels`. */
export class Catalogue {
  static readonly empty = new Catalogue([]);

  readonly products: readonly LookupProduct[];
  /** Carries the items that aren't in the catalogue. */
  readonly customItem: LookupProduct | undefined;
  private readonly byId: ReadonlyMap<number, LookupProduct>;
  private readonly searchTexts: readonly string[];

  constructor(products: readonly LookupProduct[]) {
    this.products = products.toSorted((a, b) => byName(a.name, b.name));
    this.customItem = products.find(({ system }) => system);
    this.byId = new Map(products.map(product => [product.id, product]));
    this.searchTexts = this.products.map(searchText);
  }

  get(id: number | null): LookupProduct | undefined {
    return id === null ? undefined : this.byId.get(id);
  }

  /** Products whose name, number, barcode or category contains the text, by name. */
  search(text: string, kind?: ProductKind): LookupProduct[] {
    const wanted = text.trim().toLowerCase();
    return this.products.filter(
      (product, index) =>
        !product.system &&
        (!kind || (kind === 'goods') === product.trackStock) &&
        (!wanted || this.searchTexts[index]?.includes(wanted)),
    );
  }

  without(ids: ReadonlySet<number>): Catalogue {
    return new Catalogue(this.products.filter(({ id }) => !ids.has(id)));
  }
}

/** The packaging with the id, else the one that the product is normally sold in. */
export function packagingOf(
  product: LookupProduct | undefined,
  id: number | null = null,
): Packaging | undefined {
  const packagings = product?.packagings ?? [];
  return (
    (id !== null && packagings.find(packaging => packaging.id === id)) ||
    packagings.find(({ isDefault }) => isDefault) ||
    packagings.find(({ conversionFactor }) => conversionFactor === 1) ||
    packagings[0]
  );
}
