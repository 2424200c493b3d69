import { round } from '../../../domain/money.ts';
import { isEnough } from '../../../domain/quantities.ts';
import { type ManufacturableProduct } from '../../../domain/records/manufacturing.ts';

const DECIMALS = 3;

export const totalProduced = ({ recipeYield }: ManufacturableProduct, batches: number): number =>
  round(batches * (recipeYield > 0 ? recipeYield : 1), DECIMALS);

export interface ConsumptionRow {
  name: string;
  needed: number;
  /** Null where no stock is kept. */
  stock: number | null;
  unit: string;
  isShort: boolean;
}

/** What a number of batches takes of each ingredient. */
export const consumptionOf = ({ ingredients }: ManufacturableProduct, batches: number): ConsumptionRow[] =>
  ingredients.map(({ ingredientName, quantity, ingredientStock: stock, ingredientBaseUnit: unit }) => {
    const needed = round(quantity * batches, DECIMALS);
    return {
      name: ingredientName || '—',
      needed,
      stock,
      unit,
      isShort: stock !== null && !isEnough(stock, quantity * batches),
    };
  });
