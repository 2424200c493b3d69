/** So many of a product, in its base unit, are few. */
export const LOW_STOCK = 10;

/**
 * How the list of products marks a stock; whoever buys again asks for all that isn't "enough". Below 0 more was sold than
 * anybody entered, and nobody knows whether the shelf is empty: that is marked as low, but found among what is sold out, too.
 */
export function stockLevel(quantity: number): 'soldOut' | 'low' | 'enough' {
  if (quantity === 0) return 'soldOut';
  return quantity <= LOW_STOCK ? 'low' : 'enough';
}

/** The same in SQL. */
export const stockLevelInSql = (quantity: string): string =>
  `CASE WHEN ${quantity} = 0 THEN 'soldOut' WHEN ${quantity} <= ${LOW_STOCK} THEN 'low' ELSE 'enough' END`;
