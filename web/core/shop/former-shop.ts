import { localStore } from '../local-store.ts';

/**
 * Gives up what this device keeps of a shop whose data were deleted: it names goods and people by numbers that others
 * have now. `begunAt` tells such shops apart; a shop that was never deleted has none. One that began earlier came back from
 * a backup.
 */
export function forgetFormerShop(begunAt = ''): void {
  const known = localStore.text('sarvo_shop');
  if (known === begunAt) return;
  if (known !== null) localStore.end('shop');
  if (known !== null && begunAt > known) localStore.end('deletion');
  localStore.write('sarvo_shop', begunAt);
}
