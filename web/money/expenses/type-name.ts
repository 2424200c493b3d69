import { normalizeName } from '../../../domain/names.ts';
import { type ExpenseCategory, isBuiltInExpenseName } from '../../../domain/records/expense.ts';

const LONGEST_TYPE_NAME = 50;

export type TypeNameProblem = 'expenseTypeNameRequired' | 'expenseTypeNameTooLong' | 'expenseTypeNameTaken';

export const tidyTypeName = (typed: string): string => typed.trim().replace(/\s+/g, ' ');

/** What is wrong with a tidied name for a category of the shop's own; `ownId` is the category that has it now. */
export function typeNameProblem(
  name: string,
  custom: readonly ExpenseCategory[],
  ownId?: number,
): TypeNameProblem | null {
  if (!name) return 'expenseTypeNameRequired';
  if (name.length > LONGEST_TYPE_NAME) return 'expenseTypeNameTooLong';
  const key = normalizeName(name);
  const isTaken =
    isBuiltInExpenseName(name) || custom.some(each => each.id !== ownId && normalizeName(each.name) === key);
  return isTaken ? 'expenseTypeNameTaken' : null;
}
