export { CancelMovementDialog } from '../owners/cancel-movement-dialog.ts';
