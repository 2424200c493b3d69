export { WeighingDialog } from '../scale/weighing-dialog.ts';
