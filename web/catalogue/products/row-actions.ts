import { type Product } from '../../../domain/records/product.ts';

export type RowAction =
  'adjustStock' | 'recordSpoilage' | 'correctOpening' | 'adjustCost' | 'viewHistory' | 'remove';

/** What can be done with a product of the list, in the order of its menu. */
export function actionsFor(product: Product, isAdmin: boolean): RowAction[] {
  const { system, recipe, makeToStock, trackStock, openingStockCorrectable, quantityInStock } = product;
  if (system) return [];
  const isCounted = trackStock && (!recipe || makeToStock);
  const offered: Record<RowAction, boolean> = {
    adjustStock: isCounted && !openingStockCorrectable,
    recordSpoilage: isCounted,
    correctOpening: isCounted && !recipe && isAdmin,
    adjustCost: !recipe && !openingStockCorrectable && quantityInStock > 0,
    viewHistory: true,
    remove: isAdmin,
  };
  return (Object.keys(offered) as RowAction[]).filter(action => offered[action]);
}
