import { normalizeName } from '../../domain/names.ts';
import { type Category, type CategoryRequest, isProtectedCategory } from '../../domain/records/category.ts';
import { now } from '../core/clock.ts';
import { all, insert, run, value } from '../core/db.ts';
import type { Actor } from '../core/http.ts';
import { invalid, notFound, refuse } from '../core/refusal.ts';
import { noteChange } from '../core/feed.ts';
import { clearRemnants, removeProducts } from './products.service.ts';

type CategoryRow = Omit<Category, 'system' | 'quantityByUnit'> & { system: number; quantityByUnit: string };

const select = `
  SELECT c.id, c.name, c.description, c.created_at AS createdAt, c.system,
         (SELECT count(*) FROM products p WHERE p.category_id = c.id AND p.deleted_at IS NULL AND NOT p.system)
           AS productCount,
         (SELECT json_group_array(json_object('quantity', quantity, 'baseUnit', base_unit)) FROM (
            SELECT round(sum(quantity), 3) AS quantity, base_unit FROM products p
            WHERE p.category_id = c.id AND p.deleted_at IS NULL AND p.track_stock AND p.quantity <> 0
            GROUP BY base_unit)) AS quantityByUnit
  FROM categories c WHERE c.deleted_at IS NULL`;

const toCategory = (row: CategoryRow): Category => ({
  ...row,
  system: row.system === 1,
  quantityByUnit: JSON.parse(row.quantityByUnit),
});

export const listCategories = (): Category[] => all<CategoryRow>(`${select} ORDER BY c.id`).map(toCategory);

export function getCategory(id: number): Category {
  const [row] = all<CategoryRow>(`${select} AND c.id = :id`, { id });
  if (!row) throw notFound();
  return toCategory(row);
}

export function addCategory(request: CategoryRequest): Category {
  const name = checkedName(request.name);
  const id = insert(
    `INSERT INTO categories (name, name_key, description, created_at)
     VALUES (:name, :nameKey, :description, :now)`,
    { name, nameKey: normalizeName(name), description: request.description ?? null, now: now() },
  );
  return getCategory(id);
}

export function changeCategory(id: number, request: CategoryRequest): Category {
  ownCategory(id);
  const name = checkedName(request.name, id);
  run('UPDATE categories SET name = :name, name_key = :nameKey, description = :description WHERE id = :id', {
    id,
    name,
    nameKey: normalizeName(name),
    description: request.description ?? null,
  });
  noteChange('category_id = :id', { id });
  return getCategory(id);
}

/** Takes a category and its products out of the shop; sales and books keep them. */
export function archiveCategory(actor: Actor, id: number): void {
  ownCategory(id);
  clearRemnants(actor, 'category_id = :id', { id });
  const stocked = value<number>(
    'SELECT count(*) FROM products WHERE category_id = :id AND deleted_at IS NULL AND quantity <> 0',
    { id },
  )!;
  if (stocked) {
    throw refuse(
      409,
      'CATEGORY_HAS_STOCKED_PRODUCTS',
      [
        'Products of this category that are still in stock: {affectedProductCount}. Record a stock adjustment for each first.',
        'مواد هذا الصنف التي ما زال لها مخزون: {affectedProductCount}. سجّل تسوية مخزون لكل منها أولاً.',
      ],
      { affectedProductCount: stocked },
    );
  }
  removeProducts('category_id = :id', { id });
  run('UPDATE categories SET deleted_at = :now WHERE id = :id', { id, now: now() });
}

function ownCategory(id: number): Category {
  const category = getCategory(id);
  if (!isProtectedCategory(category)) return category;
  throw refuse(409, 'CONFLICT', ['Built-in categories can’t be changed.', 'لا يمكن تغيير أصناف النظام.']);
}

function checkedName(text: string, ownId = 0): string {
  const name = text.trim();
  if (!name) throw invalid(['Enter a name for the category.', 'أدخل اسماً للصنف.']);
  const taken = value(
    'SELECT 1 FROM categories WHERE name_key = :nameKey AND deleted_at IS NULL AND id <> :ownId',
    { nameKey: normalizeName(name), ownId },
  );
  if (!taken) return name;
  throw refuse(
    409,
    'CONFLICT',
    ['There is a category named “{name}” already.', 'يوجد صنف باسم «{name}» مسبقاً.'],
    { name },
  );
}
