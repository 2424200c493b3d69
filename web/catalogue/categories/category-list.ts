import { searchKey } from '../../../domain/search-key.ts';
import type { Category } from '../../../domain/records/category.ts';

export interface CategoryFilter {
  search: string;
  sortBy: 'name' | 'createdAt';
  descending: boolean;
}

export const noFilter: CategoryFilter = { search: '', sortBy: 'name', descending: false };

/** What the table shows of the categories. */
export function filterCategories(categories: readonly Category[], filter: CategoryFilter): Category[] {
  const wanted = searchKey(filter.search).trim();
  const found = categories.filter(({ name, description }) =>
    [name, description ?? ''].some(text => searchKey(text).includes(wanted)),
  );
  const compare = filter.sortBy === 'name' ? byName : byAge;
  return found.sort((a, b) => (filter.descending ? compare(b, a) : compare(a, b)));
}

const byName = (a: Category, b: Category): number => a.name.localeCompare(b.name);

const byAge = (a: Category, b: Category): number =>
  a.createdAt && b.createdAt ? a.createdAt.localeCompare(b.createdAt) : 0;
