export { ExpenseCategoryService } from '../expenses/expense-category-service.ts';
export { ExpenseIcon } from '../expenses/expense-icon.ts';
