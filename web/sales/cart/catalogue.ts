import { type LookupProduct, type Packaging, type ProductKind } from '../../../domain/records/product.ts';

const byName = new Intl.Collator(undefined, { sensitivity: 'base' }).compare;

const nameText = ({ name, barcode }: LookupProduct): string => `${name}\n${barcode ?? ''}`.toLowerCase();
const wholeText = (product: LookupProduct): string =>
  `${nameText(product)}\n${product.id}\n${product.categoryName.toLowerCase()}`;

const withoutStock = (product: LookupProduct): string =>
  JSON.stringify(product, (key, value: unknown) => (key === 'quantityInStock' ? undefined : value));

/** What the shop sells, by name. Stock changes all the time and is kept apart, in `StockLevels`. */
export class Catalogue {
  static readonly empty = new Catalogue([]);

  readonly products: readonly LookupProduct[];
  /** Carries the items that aren't in the catalogue. */
  readonly customItem: LookupProduct | undefined;
  private readonly byId: ReadonlyMap<number, LookupProduct>;
  private readonly nameTexts: readonly string[];
  private readonly wholeTexts: readonly string[];

  constructor(products: readonly LookupProduct[]) {
    this.products = products.toSorted((a, b) => byName(a.name, b.name));
    this.customItem = products.find(({ system }) => system);
    this.byId = new Map(products.map(product => [product.id, product]));
    this.nameTexts = this.products.map(nameText);
    this.wholeTexts = this.products.map(wholeText);
  }

  get(id: number | null): LookupProduct | undefined {
    return id === null ? undefined : this.byId.get(id);
  }

  /** Products whose name, number, barcode or category contains the text, by name. */
  search(text: string, kind?: ProductKind): LookupProduct[] {
    return this.containing(text, this.wholeTexts).filter(
      ({ trackStock }) => !kind || (kind === 'goods') === trackStock,
    );
  }

  /** Those whose name or barcode contains it. */
  searchNames(text: string): LookupProduct[] {
    return this.containing(text, this.nameTexts);
  }

  private containing(text: string, texts: readonly string[]): LookupProduct[] {
    const wanted = text.trim().toLowerCase();
    return this.products.filter((product, index) => texts[index]!.includes(wanted) && !product.system);
  }

  /** With what changed about products, or itself when that was only their stock. */
  with(changed: readonly LookupProduct[]): Catalogue {
    const news = changed.filter(product => {
      const known = this.byId.get(product.id);
      return !known || withoutStock(known) !== withoutStock(product);
    });
    const ids = new Set(news.map(({ id }) => id));
    return news.length ? new Catalogue([...this.products.filter(({ id }) => !ids.has(id)), ...news]) : this;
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
