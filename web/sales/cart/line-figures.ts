import { type AreaBreakdown, areaBreakdown, isSquareMetreUnit } from '../../../domain/area.ts';
import { type LookupProduct, type Packaging } from '../../../domain/records/product.ts';
import { packagingOf } from '../../catalogue/shared/catalogue.ts';
import { type Cart, type CartLine, type Shelves, quantityOf } from './cart.ts';
import { capOf } from './line-edits.ts';
import { cataloguePrice, totalOfLine, unitCost } from './prices.ts';
import { type Availability } from './stock.ts';

/** What a row of the cart shows beside what is typed in it. Amounts are in the base currency, per packaging. */
export interface LineFigures {
  product: LookupProduct | undefined;
  packaging: Packaging | undefined;
  cataloguePrice: number;
  total: number;
  cost: number;
  /** What the catalogue's price adds to the cost, in percent; null when either is unknown. */
  margin: number | null;
  /** How many packagings the line may hold; Infinity without a limit. */
  cap: number;
  isAtCap: boolean;
  isOverCap: boolean;
}

function lineFigures(cart: Cart, shelves: Shelves, line: CartLine, available: Availability): LineFigures {
  const product = shelves.catalogue.get(line.productId);
  const packaging = packagingOf(product, line.packagingId);
  const price = cataloguePrice(cart, packaging);
  const cost = product ? unitCost(cart.money, product, packaging) : 0;
  const cap = capOf(cart, shelves, line, available);
  const quantity = quantityOf(shelves, line);
  return {
    product,
    packaging,
    cataloguePrice: price,
    total: line.productId === null ? 0 : totalOfLine(cart, shelves, line),
    cost,
    margin: cost > 0 && price > 0 ? ((price - cost) / cost) * 100 : null,
    cap,
    isAtCap: quantity >= cap,
    isOverCap: quantity > cap,
  };
}

/** A line of the cart with what its row shows beside it. */
export interface GridRow {
  index: number;
  line: CartLine;
  figures: LineFigures;
}

/** Rows that say the same as `before` stay the same objects: only what changed is drawn again. */
export function gridRows(
  cart: Cart,
  shelves: Shelves,
  available: Availability,
  before: readonly GridRow[] = [],
): GridRow[] {
  return cart.lines.map((line, index) => {
    const figures = lineFigures(cart, shelves, line, available);
    const last = before[index];
    return last?.line === line && isSame(last.figures, figures) ? last : { index, line, figures };
  });
}

const isSame = (a: LineFigures, b: LineFigures): boolean =>
  (Object.keys(a) as (keyof LineFigures)[]).every(key => Object.is(a[key], b[key]));

/** Boxes and pieces of a line that sells square metres. */
export function areaOf(
  shelves: Shelves,
  line: CartLine,
  { product, packaging }: LineFigures,
): AreaBreakdown | null {
  if (!product || !isSquareMetreUnit(product.baseUnit)) return null;
  return areaBreakdown(quantityOf(shelves, line) * (packaging?.conversionFactor ?? 1), product.packagings);
}
