export { ExpenseDialog } from '../expenses/expense-dialog.ts';
