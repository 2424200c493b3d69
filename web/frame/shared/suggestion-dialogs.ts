/** What the products page opens for a shop that has hardly any products yet. */
export { SuggestedProductsDialog } from '../suggestions/suggested-products-dialog.ts';
export { SuggestedServicesDialog } from '../suggestions/suggested-services-dialog.ts';
