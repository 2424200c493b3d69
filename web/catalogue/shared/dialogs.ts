/** The dialogs of the catalogue that other screens open. */
export { ProductFormDialog } from '../product-form/product-form-dialog.ts';
export { ScanAddProductDialog } from '../scan-add/scan-add-product-dialog.ts';
