export { ShiftDialog } from '../shift-dialog.ts';
