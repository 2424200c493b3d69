import { type Category } from '../../../domain/records/category.ts';

const NEVER_OFFERED = ['System', 'System / نظام'];
const UNCATEGORIZED = ['غير مصنف', 'uncategorized', 'uncategorised'];

/** The categories that a product can be put into, by name. */
export const selectableCategories = (categories: readonly Category[]): Category[] =>
  categories.filter(({ name }) => !NEVER_OFFERED.includes(name)).sort((a, b) => a.name.localeCompare(b.name));

export const isUncategorized = ({ name }: Pick<Category, 'name'>): boolean =>
  UNCATEGORIZED.includes(name.trim().toLowerCase());

/** Where a product goes until somebody says better: the uncategorised ones, else the first category. */
export const usualCategory = (selectable: readonly Category[]): Category | undefined =>
  selectable.find(isUncategorized) ?? selectable[0];
