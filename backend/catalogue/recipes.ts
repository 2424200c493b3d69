import { all } from '../core/db.ts';

/** An ingredient that a sale takes from the shelf (or, untracked, only costs), for one batch of the recipe. */
export interface Ingredient {
  recipe: number;
  product: number;
  name: string;
  quantity: number;
  inStock: number;
  tracked: 0 | 1;
  costPrice: number;
  pricingCurrency: string | null;
}

/**
 * Recipes taken apart down to what stands on a shelf: an ingredient that is made on demand gives way to its own
 * ingredients. Ingredients that were removed from the shop limit nothing.
 */
const ingredients = (recipes: string) => `
  WITH RECURSIVE parts (recipe, product, quantity) AS (
    SELECT product_id, ingredient_id, quantity FROM recipe_lines WHERE ${recipes}
    UNION ALL
    SELECT parts.recipe, l.ingredient_id, parts.quantity * l.quantity / coalesce(p.recipe_yield, 1)
    FROM parts JOIN products p ON p.id = parts.product AND NOT p.make_to_stock
    JOIN recipe_lines l ON l.product_id = p.id
  )
  SELECT recipe, p.id AS product, p.name, sum(parts.quantity) AS quantity, p.quantity AS inStock,
         p.track_stock AND p.deleted_at IS NULL AS tracked,
         p.cost_price AS costPrice, p.pricing_currency AS pricingCurrency
  FROM parts JOIN products p ON p.id = parts.product
  WHERE p.make_to_stock OR NOT EXISTS (SELECT 1 FROM recipe_lines WHERE product_id = p.id)
  GROUP BY recipe, p.id`;

export const ingredientsOf = (recipe: number): Ingredient[] =>
  all(ingredients('product_id = :recipe'), { recipe });
