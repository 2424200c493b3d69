import { normalizeName } from '../../domain/names.ts';
import {
  type ExpenseCategory,
  type ExpenseCategoryRequest,
  LONGEST_EXPENSE_CATEGORY,
  isBuiltInExpenseName,
} from '../../domain/records/expense.ts';
import { all, insert, one, run, value } from '../core/db.ts';
import { notFound, refuse } from '../core/refusal.ts';

export const listExpenseCategories = (): ExpenseCategory[] =>
  all('SELECT id, name, icon FROM expense_categories ORDER BY id');

function getCategory(id: number): ExpenseCategory {
  const category = one<ExpenseCategory>('SELECT id, name, icon FROM expense_categories WHERE id = :id', {
    id,
  });
  if (!category) throw notFound();
  return category;
}

export function addExpenseCategory(request: ExpenseCategoryRequest): ExpenseCategory {
  const name = checkedName(request.name);
  const id = insert('INSERT INTO expense_categories (name, name_key, icon) VALUES (:name, :key, :icon)', {
    name,
    key: normalizeName(name),
    icon: request.icon || null,
  });
  return getCategory(id);
}

/** Expenses recorded under the category take its new name. */
export function changeExpenseCategory(id: number, request: ExpenseCategoryRequest): ExpenseCategory {
  const before = getCategory(id);
  const name = checkedName(request.name, id);
  run('UPDATE expense_categories SET name = :name, name_key = :key, icon = :icon WHERE id = :id', {
    id,
    name,
    key: normalizeName(name),
    icon: request.icon || null,
  });
  run('UPDATE expenses SET category = :name WHERE category = :before', { name, before: before.name });
  return getCategory(id);
}

export function removeExpenseCategory(id: number): void {
  getCategory(id);
  run('DELETE FROM expense_categories WHERE id = :id', { id });
}

function checkedName(text: string, ownId = 0): string {
  const name = text.trim().replace(/\s+/g, ' ');
  if (!name) throw refusedName(400, 'EXPENSE_TYPE_NAME_REQUIRED');
  if (name.length > LONGEST_EXPENSE_CATEGORY) throw refusedName(400, 'EXPENSE_TYPE_NAME_TOO_LONG');
  const taken = value('SELECT 1 FROM expense_categories WHERE name_key = :key AND id <> :ownId', {
    key: normalizeName(name),
    ownId,
  });
  if (taken || isBuiltInExpenseName(name)) {
    throw refusedName(409, 'EXPENSE_TYPE_NAME_TAKEN');
  }
  return name;
}

/** The screens word these refusals themselves, by their message. */
const refusedName = (status: number, code: string) => refuse(status, code, [code, code]);
