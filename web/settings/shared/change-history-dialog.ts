export { ChangeHistoryDialog } from '../change-history/change-history-dialog.ts';
