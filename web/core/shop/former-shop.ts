import { localStore } from '../local-store.ts';

/** Lists of what waits on this device, or one such thing; each says when it was saved. */
const KEPT = ['sarvo_parked_carts_v1', 'sarvo_purchase_draft_v1'];

const isKept = (value: unknown): value is object => typeof value === 'object' && value !== null;

/**
 * Gives up carts and purchases from before the shop's data were deleted: they name their goods by numbers that others
 * have now.
 */
export function forgetFormerShop(begunAt: string): void {
  const isFormer = (entry: unknown) => {
    const { savedAt } = (entry ?? {}) as { savedAt?: unknown };
    return typeof savedAt === 'string' && new Date(savedAt) < new Date(begunAt);
  };
  for (const key of KEPT) {
    const kept = localStore.read(key, isKept);
    if (isFormer(kept)) localStore.remove(key);
    else if (Array.isArray(kept) && kept.some(isFormer))
      localStore.write(
        key,
        kept.filter(entry => !isFormer(entry)),
      );
  }
}
