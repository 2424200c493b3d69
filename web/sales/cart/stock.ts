import { round6 } from '../../../domain/money.ts';
import { isMadeOnDemand, recipeStock } from '../../../domain/recipes.ts';
import { type LookupProduct, type Packaging, type StockChange } from '../../../domain/records/product.ts';
import { type CartLine, type Shelves, quantityOf } from './cart.ts';
import { packagingOf } from './catalogue.ts';

/** What the shop holds of a product, in base units. */
export interface StockLevel {
  quantity: number;
  /** False: sold without regard to stock. */
  isTracked: boolean;
}

/** By product; ingredients that aren't sold themselves are in it, too. */
export type StockLevels = ReadonlyMap<number, StockLevel>;

const levelOf = (record: { quantityInStock: number; trackStock: boolean }): StockLevel => ({
  quantity: record.quantityInStock,
  isTracked: record.trackStock,
});

export function stockLevels(products: readonly LookupProduct[]): StockLevels {
  const levels = new Map<number, StockLevel>();
  for (const product of products) {
    for (const ingredient of product.recipeIngredients) {
      levels.set(ingredient.ingredientProductId, levelOf(ingredient));
    }
  }
  for (const product of products) levels.set(product.id, levelOf(product));
  return levels;
}

export function withChanges(stock: StockLevels, changes: readonly StockChange[]): StockLevels {
  const levels = new Map(stock);
  for (const change of changes) levels.set(change.id, levelOf(change));
  return levels;
}

/** What a number of base units of a product takes from the shelves: its own stock, or that of its ingredients. */
function taken(product: LookupProduct, units: number): [id: number, amount: number][] {
  if (!isMadeOnDemand(product)) return [[product.id, units]];
  return product.recipeIngredients.map(({ ingredientProductId, quantityPerBase }) => [
    ingredientProductId,
    (units * quantityPerBase) / product.recipeYield,
  ]);
}

const addUp = (amounts: Iterable<[id: number, amount: number]>): Map<number, number> => {
  const sums = new Map<number, number>();
  for (const [id, amount] of amounts) sums.set(id, (sums.get(id) ?? 0) + amount);
  return sums;
};

/** What the lines of a cart leave for each other. */
export class Availability {
  private readonly shelves: Shelves;
  private readonly taken: ReadonlyMap<number, number>;

  constructor(shelves: Shelves, lines: readonly CartLine[]) {
    this.shelves = shelves;
    this.taken = addUp(lines.flatMap(line => this.takenBy(line)));
  }

  /** Base units of a product still to be had, for a line of the cart or a new one; Infinity without a limit. */
  units(product: LookupProduct, line?: CartLine): number {
    const own = addUp(line ? this.takenBy(line) : []);
    const isTracked = (id: number) => this.shelves.stock.get(id)?.isTracked ?? false;
    const left = (id: number) =>
      round6((this.shelves.stock.get(id)?.quantity ?? 0) - (this.taken.get(id) ?? 0) + (own.get(id) ?? 0));

    if (!isMadeOnDemand(product)) return isTracked(product.id) ? left(product.id) : Infinity;
    const ingredients = product.recipeIngredients.map(({ ingredientProductId: id, quantityPerBase }) => ({
      quantityPerBase,
      quantityInStock: left(id),
      trackStock: isTracked(id),
    }));
    return recipeStock(product.recipeYield, ingredients) ?? Infinity;
  }

  /** The same in whole packagings, never below 0. */
  packagings(product: LookupProduct, packaging: Packaging | undefined, line?: CartLine): number {
    const factor = packaging?.conversionFactor ?? 1;
    const units = Math.max(0, this.units(product, line));
    return factor === 1 ? units : Math.floor(round6(units / factor));
  }

  private takenBy(line: CartLine): [id: number, amount: number][] {
    const product = this.shelves.catalogue.get(line.productId);
    if (!product) return [];
    const factor = packagingOf(product, line.packagingId)?.conversionFactor ?? 1;
    return taken(product, quantityOf(this.shelves, line) * factor);
  }
}
