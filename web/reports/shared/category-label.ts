import { isUncategorized } from '../../../domain/records/category.ts';

/** The name of a category; goods without one are called `uncategorized`, as are those in the one that every shop begins with. */
export const categoryLabel = (name: string | null | undefined, uncategorized: string): string =>
  !name || isUncategorized({ name }) ? uncategorized : name;
