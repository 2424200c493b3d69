export { ExpenseIcon } from '../expenses/expense-icon.ts';
export { BUILT_IN_ICONS, UNKNOWN_ICON } from '../expenses/expense-icons.ts';
