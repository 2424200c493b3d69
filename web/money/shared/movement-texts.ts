export { movementTexts } from '../owners/movement-texts.ts';
