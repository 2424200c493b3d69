import type { StockChange, StockChangeFeed } from '../../domain/records/product.ts';
import { lastNumber } from '../core/counters.ts';
import { type Params, all, connection } from '../core/db.ts';
import { ingredientProduct, lookupProduct } from './productRecords.ts';
import { isRecipe } from './recipes.ts';

/** Every product as the tills keep it, as JSON. Each till asks again after a sale, so only what changed is read anew. */
interface Catalogue {
  of: object;
  /** The last change that it holds. */
  seq: number;
  products: Map<number, string>;
  json: string;
}

let catalogue: Catalogue | undefined;

export function lookupCatalogue(): string {
  if (catalogue?.of !== connection()) {
    catalogue = { of: connection(), seq: -1, products: new Map(), json: '' };
  }
  const seq = lastNumber('stockFeed');
  if (catalogue.seq !== seq) refresh(catalogue, seq);
  return catalogue.json;
}

/** Only what changed after a cursor of the stock feed, in the same form. */
export const changedProducts = (since: number): string =>
  listOf(lookupProduct, 'changed_seq > :since AND deleted_at IS NULL', { since });

/** A recipe shows the stock of its ingredients, so any change may be one of it. */
function refresh(catalogue: Catalogue, seq: number): void {
  const changed = all<{ id: number; json: string | null }>(
    `SELECT id, iif(deleted_at IS NULL, ${lookupProduct}, NULL) AS json FROM products p
     WHERE changed_seq > :seen OR ${isRecipe} ORDER BY id`,
    { seen: catalogue.seq },
  );
  for (const { id, json } of changed) {
    if (json) catalogue.products.set(id, json);
    else catalogue.products.delete(id);
  }
  catalogue.json = `[${[...catalogue.products.values()].join(',')}]`;
  catalogue.seq = seq;
}

export const rawMaterials = (): string =>
  listOf(ingredientProduct, 'can_be_ingredient AND deleted_at IS NULL ORDER BY name');

const listOf = (record: string, where: string, params?: Params): string =>
  `[${all<{ json: string }>(`SELECT ${record} AS json FROM products p WHERE ${where}`, params)
    .map(({ json }) => json)
    .join(',')}]`;

type ChangeRow = Record<keyof StockChange, number>;

/** What changed after the cursor, each product as it is now. Without a cursor only where to start from. */
export function stockChanges(since: number | undefined): StockChangeFeed {
  const serverTime = lastNumber('stockFeed');
  if (since === undefined) return { serverTime, changes: [] };
  const changes = all<ChangeRow>(
    `SELECT id, quantity AS quantityInStock, track_stock AS trackStock, deleted_at IS NOT NULL AS deleted,
            created_seq > :since AND deleted_at IS NULL AS created
     FROM products WHERE changed_seq > :since`,
    { since },
  );
  return {
    serverTime,
    changes: changes.map(row => ({
      ...row,
      trackStock: row.trackStock === 1,
      deleted: row.deleted === 1,
      created: row.created === 1,
    })),
  };
}
