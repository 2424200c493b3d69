/** Expenses and exchanges as the cash book lists them, too. */
export { ExchangeTable } from '../exchanges/exchange-table.ts';
export { ExpenseCategoryService } from '../expenses/expense-category-service.ts';
export { ExpenseTable } from '../expenses/expense-table.ts';
