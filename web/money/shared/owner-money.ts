/** How cash of owners is typed and said, for whoever records it elsewhere. */
export { CashMovement } from '../cash-fields/cash-movement.ts';
export { MovementAmount } from '../cash-fields/movement-amount.ts';
export { exchangeTexts } from '../exchanges/texts.ts';
export { OwnerChoice } from '../owners/owner-choice.ts';
export { OwnerResolution } from '../owners/owner-resolution.ts';
export { ownerTexts } from '../owners/texts.ts';
