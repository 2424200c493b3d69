import { localStore } from '../../core/local-store.ts';

/** A sale made while the backend didn't answer, waiting to be sent. */
export interface PendingSale {
  /** "sale_", the moment in milliseconds, "_" and 9 random characters. It is also the sale's idempotency key. */
  id: string;
  /** The request exactly as it was queued. */
  saleData: Record<string, unknown>;
  createdAt: string;
  /** The user who made it; somebody else may be signed in when it is sent. */
  soldBy?: number;
  synced: boolean;
  serverSaleId?: number;
  /** Why the backend refused the sale. It stays in the queue until someone sends it again. */
  refusal?: { message: string; code?: string };
}

const STORE_KEY = 'sarvo_pending_sales';
const DAMAGED_KEY = 'sarvo_pending_sales_damaged';
const KEPT_AFTER_SYNC = 50;

const isPendingSale = (entry: unknown): entry is PendingSale =>
  typeof entry === 'object' &&
  entry !== null &&
  typeof (entry as PendingSale).id === 'string' &&
  typeof (entry as PendingSale).saleData === 'object' &&
  (entry as PendingSale).saleData !== null;

/** Puts a list that can't be read aside, so that new sales don't overwrite it. True when there was one. */
export function rescueDamagedSales(): boolean {
  const text = localStore.text(STORE_KEY);
  if (!text || localStore.read(STORE_KEY, Array.isArray)) return false;
  localStore.remove(STORE_KEY);
  return localStore.write(`${DAMAGED_KEY}_${Date.now()}`, text);
}

/** Everything that is stored, entries that can't be read included: they are kept for someone who can. */
function readEntries(): unknown[] {
  rescueDamagedSales();
  return localStore.read(STORE_KEY, Array.isArray) ?? [];
}

export const readPendingSales = (): PendingSale[] => readEntries().filter(isPendingSale);

export const unsyncedSales = (): PendingSale[] => readPendingSales().filter(sale => !sale.synced);

const withoutSynced = (entries: unknown[], keep: number): unknown[] => {
  const synced = entries.filter(entry => isPendingSale(entry) && entry.synced);
  const dropped = new Set(synced.slice(0, Math.max(0, synced.length - keep)));
  return entries.filter(entry => !dropped.has(entry));
};

/** Adds a sale; when the store is full, sales that were sent make room. Throws when it still doesn't fit. */
export function addPendingSale(sale: PendingSale): void {
  const entries = [...readEntries(), sale];
  if (localStore.write(STORE_KEY, entries)) return;
  if (localStore.write(STORE_KEY, withoutSynced(entries, 0))) return;
  throw new Error('The local store is full');
}

export function changePendingSale(id: string, change: Partial<PendingSale>): void {
  const entries = readEntries().map(entry =>
    isPendingSale(entry) && entry.id === id ? { ...entry, ...change } : entry,
  );
  localStore.write(STORE_KEY, withoutSynced(entries, KEPT_AFTER_SYNC));
}
