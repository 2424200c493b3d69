/** Who pays how much of a document, for everything that is sold or bought. */
export { type Settlement, settle } from '../cart/settlement.ts';
