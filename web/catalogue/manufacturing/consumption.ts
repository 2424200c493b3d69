import { round } from '../../../domain/money.ts';
import { isEnough } from '../../../domain/quantities.ts';
import { type ManufacturableProduct } from '../../../domain/records/manufacturing.ts';

const DECIMALS = 3;

export const totalProduced = ({ recipeYield }: ManufacturableProduct, batches: number): number =>
  round(batches * (recipeYield > 0 ? recipeYield : 1), DECIMALS);

interface ConsumptionRow {
  name: string;
  needed: number;
  /** Null where no stock is kept. */
  stock: number | null;
  unit: string;
  isShort: boolean;
}

/** What a number of batches takes of each ingredient. */
export function consumptionOf(product: ManufacturableProduct, batches: number): ConsumptionRow[] {
  const made = Math.max(1, totalProduced(product, batches));
  return product.ingredients.map(
    ({ ingredientName, quantity, ingredientStock: stock, ingredientBaseUnit }) => {
      const taken = quantity * batches;
      return {
        name: ingredientName || '—',
        needed: round(taken, DECIMALS),
        stock,
        unit: ingredientBaseUnit,
        isShort: stock !== null && !isEnough(stock, taken, taken / made),
      };
    },
  );
}
