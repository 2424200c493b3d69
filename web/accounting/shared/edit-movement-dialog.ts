export { EditMovementDialog } from '../owners/edit-movement-dialog.ts';
