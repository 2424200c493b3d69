/** What a quick entry hands on to the product form. Amounts are in the base currency. */
export interface ProductPrefill {
  name?: string;
  baseUnit?: string;
  categoryId?: number | null;
  costPrice?: number | null;
  salePrice?: number | null;
  openingQuantity?: number | null;
  barcode?: string;
}
