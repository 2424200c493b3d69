import { ORDINARY } from '../shared/price-change.ts';
import { type ProductDraft, isService, isShortForm, showsCost } from './draft.ts';

/** A selling price that looks like a slip of the finger. */
export interface PricingOutlier {
  packagingName: string;
  priceListName: string;
  /** Of one unit of the packaging, in the pricing currency as the price. */
  cost: number;
  sellingPrice: number;
  kind: 'zeroCost' | 'loss' | 'highMarkup';
  /** How many times the cost the price is, where that is too much. */
  multiplier?: number;
}

/** A price list as the form shows it; the ordinary one has the id `ORDINARY`. */
export interface NamedList {
  id: number;
  name: string;
}

const TOO_MANY_TIMES = 5;

export function detectPricingOutliers(
  draft: ProductDraft,
  baseCost: number,
  lists: readonly NamedList[],
): PricingOutlier[] {
  if (isService(draft) || !showsCost(draft)) return [];
  const checked = isShortForm(draft) ? lists.filter(({ id }) => id === ORDINARY) : lists;
  return draft.levels.flatMap((level, at) => {
    const packagingName = (at ? level.name : draft.baseUnit) || `#${at + 1}`;
    const cost = baseCost * (level.factor || 1);
    return checked.flatMap(({ id, name }) => {
      const sellingPrice = level.prices[id] ?? 0;
      const odd = oddity(sellingPrice, cost);
      return odd ? [{ packagingName, priceListName: name, cost, sellingPrice, ...odd }] : [];
    });
  });
}

function oddity(price: number, cost: number): Pick<PricingOutlier, 'kind' | 'multiplier'> | null {
  if (!(price > 0)) return null;
  if (!(cost > 0)) return { kind: 'zeroCost' };
  if (price <= cost) return { kind: 'loss' };
  return price >= TOO_MANY_TIMES * cost ? { kind: 'highMarkup', multiplier: price / cost } : null;
}
