import { describe, expect, it } from 'vitest';
import type { Category } from '../../../domain/records/category.ts';
import { presetOf } from '../../core/shop/shop-types.ts';
import { filterCategories, noFilter } from './category-list.ts';
import { namesToCreate, suggestCategories } from './suggestions.ts';

const category = (
  name: string,
  createdAt = '2026-01-01T00:00:00',
  description: string | null = null,
): Category => ({
  id: 1,
  name,
  description,
  createdAt,
  productCount: 0,
  quantityByUnit: [],
  system: false,
});

describe('suggested categories', () => {
  it('leaves out what the shop has in either language', () => {
    const { rows, skipped } = suggestCategories(
      presetOf('supermarket'),
      [category('  TOBACCO '), category('معلبات')],
      'en',
    );
    expect([rows.length, skipped]).toEqual([12, 2]);
    expect(rows[0]).toEqual({ name: 'Staples', selected: true });
  });

  it('creates each name once, tidied', () => {
    const row = (name: string, selected = true) => ({ name, selected });
    const rows = [row(' Hot   drinks'), row('hot drinks'), row('x'), row('Sweets', false), row('Food')];
    expect(namesToCreate(rows, [category('food')])).toEqual(['Hot drinks']);
  });
});

describe('the list', () => {
  const categories = [
    category('Cold', '2026-03-01T00:00:00', 'ice'),
    category('bread', '2026-01-01T00:00:00'),
    category('Apples', ''),
  ];
  const names = (filter: object) =>
    filterCategories(categories, { ...noFilter, ...filter }).map(({ name }) => name);

  it.each([
    [{}, ['Apples', 'bread', 'Cold']],
    [{ descending: true }, ['Cold', 'bread', 'Apples']],
    [{ search: ' ICE ' }, ['Cold']],
    [{ sortBy: 'createdAt' }, ['bread', 'Cold', 'Apples']],
  ])('filters and sorts by %o', (filter, expected) => {
    expect(names(filter)).toEqual(expected);
  });
});
