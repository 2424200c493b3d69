import { sumOf } from './money.ts';
import type { StocktakeEntries, StocktakePackagingOption } from './records/stocktake.ts';

/** Where a count in base units is kept among the entries of a product; the others stand under their packaging's id. */
export const BASE_ENTRY = 'base';

/** The base units that the entries of a product come to; null when nothing was entered. */
export function countedQuantity(
  entries: StocktakeEntries,
  packagings: readonly StocktakePackagingOption[],
): number | null {
  const parts = packagings.map(({ packagingId, conversionFactor }) => {
    const entered = entries[packagingId];
    return entered === undefined ? undefined : entered * conversionFactor;
  });
  const entered = [...parts, entries[BASE_ENTRY]].filter(part => part !== undefined);
  return entered.length ? sumOf(entered, part => part) : null;
}
