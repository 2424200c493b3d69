import type { PackagingRequest } from '../../domain/records/product.ts';
import { now } from '../core/clock.ts';
import { all, insert, run } from '../core/db.ts';
import { invalid } from '../core/refusal.ts';
import type { CodedPackaging } from './barcodes.ts';

/**
 * Replaces the units that a product is sold in and answers them with their ids. The base unit comes first. Units that
 * are left out disappear with their prices, while past documents keep them.
 */
export function savePackagings(
  product: number,
  baseUnit: string,
  request: readonly PackagingRequest[],
): CodedPackaging[] {
  const packagings = checked(baseUnit, request);
  const kept = new Set(
    all<{ id: number }>('SELECT id FROM packagings WHERE product_id = :product AND deleted_at IS NULL', {
      product,
    }).map(({ id }) => id),
  );
  const saved = packagings.map((packaging, position) => {
    if (packaging.id && !kept.delete(packaging.id)) throw foreign();
    return { id: savePackaging(product, position, packaging), barcode: packaging.barcode };
  });
  for (const id of kept) {
    run('DELETE FROM prices WHERE packaging_id = :id', { id });
    run('UPDATE packagings SET deleted_at = :now WHERE id = :id', { id, now: now() });
  }
  return saved;
}

function savePackaging(
  product: number,
  position: number,
  { id, name, conversionFactor, isDefault }: PackagingRequest,
): number {
  const columns = { position, name, factor: conversionFactor, isDefault: Number(isDefault ?? false) };
  if (!id) {
    return insert(
      `INSERT INTO packagings (product_id, position, name, factor, is_default)
       VALUES (:product, :position, :name, :factor, :isDefault)`,
      { product, ...columns },
    );
  }
  run(
    `UPDATE packagings SET position = :position, name = :name, factor = :factor, is_default = :isDefault
     WHERE id = :id`,
    { id, ...columns },
  );
  return id;
}

/** The screens mark the base unit as default beside the chosen unit, which is the one that counts. */
function checked(baseUnit: string, request: readonly PackagingRequest[]): PackagingRequest[] {
  const packagings = request.length ? request : [{ name: baseUnit, conversionFactor: 1 }];
  if (packagings[0]!.conversionFactor !== 1) throw baseFirst();
  const chosen = Math.max(
    packagings.findIndex(({ isDefault }, position) => position > 0 && isDefault),
    0,
  );
  return packagings.map((packaging, position) => {
    const name = packaging.name.trim() || (position === 0 ? baseUnit : '');
    const factor = packaging.conversionFactor;
    if (!name) throw nameless();
    if (!(factor > 0 && factor <= 1e6)) throw invalidFactor(name);
    return { ...packaging, name, isDefault: position === chosen };
  });
}

const foreign = () =>
  invalid(['One of the units belongs to another product.', 'إحدى الوحدات تابعة لمادة أخرى.']);
const baseFirst = () =>
  invalid([
    'The first unit must be the base unit, counted as 1.',
    'يجب أن تكون الوحدة الأولى هي الوحدة الأساسية وأن تساوي 1.',
  ]);
const nameless = () => invalid(['Enter a name for each unit.', 'أدخل اسماً لكل وحدة.']);
const invalidFactor = (name: string) =>
  invalid(
    ['How much does “{name}” contain? Enter a number above 0.', 'كم تحتوي «{name}»؟ أدخل رقماً أكبر من 0.'],
    {
      name,
    },
  );
