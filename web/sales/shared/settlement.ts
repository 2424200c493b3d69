/** Who pays how much of a document, for everything that is sold or bought. */
export { type Settlement, settle, termsOf } from '../cart/settlement.ts';
export { type CartDiscount } from '../cart/cart.ts';
