import { value } from '../core/db.ts';
import type { Events, RandomShop } from './shop.ts';

export const stocktakeEvents = ({ send, pick, between, chance, rice, tea, salt }: RandomShop): Events => {
  const path = async (end: string) => {
    const open = () => value<number>(`SELECT id FROM stocktake_sessions WHERE status = 'OPEN'`);
    if (!open()) await send('POST', '/stocktake-sessions', {});
    return `/stocktake-sessions/${open()}/${end}`;
  };
  return {
    count: async () => {
      const counts = [pick([rice, tea]), salt].map(({ id }) => ({
        productId: id,
        entries: { base: between(0, 200, 3) },
        replaces: 1e6,
      }));
      return ['PUT', await path('counts'), { since: 0, counts: counts.slice(0, chance(0.5) ? 1 : 2) }];
    },
    endStocktake: async () => {
      if (chance(0.1)) return ['POST', await path('cancel'), {}];
      const items = [{ productId: rice.id, actualQuantity: between(0, 400, 3) }];
      return ['POST', await path('submit'), { items }];
    },
  };
};
