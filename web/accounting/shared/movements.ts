export { movementAmount, partnerOf } from '../owners/movements.ts';
