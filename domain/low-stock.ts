/** So many of a product, in its base unit, are few. */
export const LOW_STOCK = 10;

/**
 * Whoever buys again asks for all that isn't "enough"; lists show apart what is sold out. That is 0 alone: below it more was
 * sold than anybody entered, and nobody knows whether the shelf is empty.
 */
export function stockLevel(quantity: number): 'soldOut' | 'low' | 'enough' {
  if (quantity === 0) return 'soldOut';
  return quantity <= LOW_STOCK ? 'low' : 'enough';
}

/** The same in SQL. */
export const stockLevelInSql = (quantity: string): string =>
  `CASE WHEN ${quantity} = 0 THEN 'soldOut' WHEN ${quantity} <= ${LOW_STOCK} THEN 'low' ELSE 'enough' END`;
