/** How far a purchase is paid. */
export { paymentState } from '../list/purchase-rules.ts';
