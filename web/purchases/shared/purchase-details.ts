export { PurchaseDetails } from '../list/purchase-details.ts';
