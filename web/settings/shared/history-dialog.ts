export { HistoryDialog } from '../history/history-dialog.ts';
