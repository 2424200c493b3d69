export { MovementList } from '../owners/movement-list.ts';
