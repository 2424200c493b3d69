import { type Product } from '../../../domain/records/product.ts';
import { type LabelPrintItem } from '../../devices/shared/print-barcodes-dialog.ts';

export type RowAction =
  | 'adjustStock'
  | 'recordSpoilage'
  | 'correctOpening'
  | 'adjustCost'
  | 'printBarcodes'
  | 'viewHistory'
  | 'remove';

/** A label for each code of a product and its larger units. */
export function labelsOf({ id, name, barcode, packagings }: Product): LabelPrintItem[] {
  const units = packagings
    .filter(unit => unit.barcode && unit.barcode !== barcode)
    .map(unit => ({ name, unit: unit.name, barcode: unit.barcode! }));
  const own = barcode ? [{ name, barcode }] : [];
  return [...own, ...units].map(label => ({ productId: id, ...label, quantity: 1 }));
}

interface Rights {
  isAdmin: boolean;
  seesCosts: boolean;
  hasBarcodes: boolean;
}

/** What can be done with a product of the list, in the order of its menu. */
export function actionsFor(product: Product, { isAdmin, seesCosts, hasBarcodes }: Rights): RowAction[] {
  const { system, recipe, makeToStock, trackStock, openingStockCorrectable, quantityInStock } = product;
  if (system) return [];
  const isCounted = trackStock && (!recipe || makeToStock);
  const offered: Record<RowAction, boolean> = {
    adjustStock: isCounted && !openingStockCorrectable,
    recordSpoilage: isCounted,
    correctOpening: isCounted && !recipe && isAdmin,
    adjustCost: seesCosts && !recipe && !openingStockCorrectable && quantityInStock > 0,
    printBarcodes: hasBarcodes && labelsOf(product).length > 0,
    viewHistory: true,
    remove: isAdmin,
  };
  return (Object.keys(offered) as RowAction[]).filter(action => offered[action]);
}
