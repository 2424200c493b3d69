import { type ProductRequest } from '../../../domain/records/product.ts';
import { typedOver } from '../../core/http/typed-over.ts';

/**
 * The request of a form, with what others have changed, added and removed since it was opened. All three come from the same
 * function: `before` from the product that the form began with, `now` from the product as it is.
 */
export function changesOver(
  form: ProductRequest,
  before: ProductRequest,
  now: ProductRequest,
): ProductRequest {
  const packagings = rowsOver(form.packagings, before.packagings, now.packagings, ({ id }) => id);
  const ingredients = rowsOver(
    form.ingredients?.map(withoutId),
    before.ingredients?.map(withoutId),
    now.ingredients?.map(withoutId),
    ({ ingredientProductId }) => ingredientProductId,
  );
  return {
    ...now,
    ...typedOver(form, before, now, ['costPrice', 'pricingCurrency']),
    packagings,
    ingredients,
  };
}

/** The lines of a recipe get new ids whenever it is saved. */
const withoutId = <Row extends { id?: number | null }>({ id: _id, ...row }: Row): Omit<Row, 'id'> => row;

/** New rows come last. */
function rowsOver<Row extends object>(
  form: readonly Row[] | null | undefined,
  before: readonly Row[] | null | undefined,
  now: readonly Row[] | null | undefined,
  keyOf: (row: Row) => number | null | undefined,
): Row[] | undefined {
  if (!form?.length) return before?.length ? undefined : now?.slice();
  const find = (rows: readonly Row[] | null | undefined, row: Row) =>
    rows?.find(other => keyOf(other) && keyOf(other) === keyOf(row));
  const kept = (now ?? []).flatMap(row => {
    const typed = find(form, row);
    const former = find(before, row);
    if (typed) return [typedOver(typed, former ?? {}, row)];
    return former ? [] : [row];
  });
  return [...kept, ...form.filter(row => !find(before, row) && !find(now, row))];
}
