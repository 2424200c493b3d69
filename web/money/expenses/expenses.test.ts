import { beforeEach, describe, expect, it } from 'vitest';
import { type ExpenseCategory } from '../../../domain/records/expense.ts';
import { type FakeBackend, createServices, fakeLocalStore, refuse } from '../../core/testing.ts';
import { Attempt } from '../../core/http/attempt.ts';
import { Edit } from '../../core/http/edit.ts';
import { ExpenseCategoryService } from './expense-category-service.ts';
import { typeNameProblem } from './type-name.ts';

const fuel = { id: 1, name: 'Fuel', icon: null };

describe('the categories of expenses', () => {
  let answer: unknown;
  let requests: string[];
  const backend: FakeBackend = ({ method, path, body }) => {
    requests.push(`${method} ${path}`);
    return method === 'PUT' ? { ...fuel, ...(body as object) } : answer;
  };
  let categories: ExpenseCategoryService;

  beforeEach(() => {
    fakeLocalStore({ language: 'en' });
    requests = [];
    categories = createServices(backend).get(ExpenseCategoryService);
  });

  it('are loaded once, and again after a failure', async () => {
    answer = refuse(500);
    categories.load();
    await new Promise(resolve => setTimeout(resolve));
    answer = [fuel];
    categories.load();
    categories.load();
    expect(requests).toEqual(['GET /expense-categories', 'GET /expense-categories']);
    expect(categories.operatingCategories().slice(-3)).toEqual(['Maintenance', 'Fuel', 'Other']);
  });

  it('follow what the user changes, once the backend has accepted it', () => {
    answer = fuel;
    categories.add('Fuel', null, new Attempt('category')).subscribe();
    answer = refuse(409);
    categories.remove(1).subscribe({ error: () => {} });
    expect(categories.custom).toEqual([fuel]);
    answer = [fuel];
    const edit = new Edit(fuel, ({ name, icon }: ExpenseCategory) => ({ name, icon }));
    categories.update(1, edit, { name: 'Diesel', icon: '⛽' }).subscribe();
    expect(['Diesel', 'Fuel', 'Rent'].map(name => categories.categoryIcon(name))).toEqual(['⛽', '💸', '🏠']);
  });
});

it.each([
  ['', 'expenseTypeNameRequired'],
  ['x'.repeat(51), 'expenseTypeNameTooLong'],
  ['Personal loan', 'expenseTypeNameTaken'],
  ['medical (personal)', 'expenseTypeNameTaken'],
  ['إيجار', 'expenseTypeNameTaken'],
  ['worker pay', 'expenseTypeNameTaken'],
  ['FUEL', 'expenseTypeNameTaken'],
  ['Fuel cans', null],
] as const)('a category named “%s”: %s', (name, problem) => {
  expect(typeNameProblem(name, [fuel])).toBe(problem);
  if (name === 'FUEL') expect(typeNameProblem(name, [fuel], fuel.id)).toBeNull();
});
