import { portionsIn } from './quantities.ts';
import type { RecipeIngredientStock } from './records/product.ts';

/** Whether selling the product takes its ingredients rather than stock of its own. */
export const isMadeOnDemand = (product: { recipe: boolean; makeToStock: boolean }): boolean =>
  product.recipe && !product.makeToStock;

/** How many base units the stock of the ingredients allows; null where none of them sets a limit. */
export function recipeStock(
  recipeYield: number,
  ingredients: readonly Omit<RecipeIngredientStock, 'ingredientProductId'>[],
): number | null {
  const tracked = ingredients.filter(({ trackStock }) => trackStock);
  if (!tracked.length) return null;
  return Math.min(
    ...tracked.map(({ quantityInStock, quantityPerBase }) =>
      portionsIn(quantityInStock, quantityPerBase / recipeYield),
    ),
  );
}
