import { localDateTime } from '../core/clock.ts';
import type { Events, RandomShop } from './shop.ts';

export function assetsEvents({
  pick,
  between,
  currency,
  amountIn,
  chance,
  someDay,
  anyOf,
  now,
}: RandomShop): Events {
  const day = (later = 0) => localDateTime(new Date(now() + later * 86_400_000)).slice(0, 10);
  const disposalOf = () => {
    const money = currency();
    return { ...money, disposalProceeds: pick([0, amountIn(money.currencyMode, between(1, 400))]) };
  };
  return {
    buyAsset: async () => {
      const money = currency();
      return [
        'POST',
        '/fixed-assets',
        {
          ...money,
          name: 'Van',
          amount: amountIn(money.currencyMode, between(20, 900)),
          purchaseDate: pick(['2025-01-31', '2025-11-15', day()]),
          openingBalance: chance(0.3),
          usefulLifeMonths: pick([1, 7, 60]),
          residualValue: amountIn(money.currencyMode, between(0, 15)),
        },
      ];
    },
    depreciate: async () => ['POST', `/fixed-assets/run-depreciation?asOf=${day(pick([0, 0, 45]))}`, {}],
    disposeOfAsset: async () => [
      'POST',
      `/fixed-assets/${anyOf('fixed_assets') || 1}/dispose`,
      { disposalDate: someDay() ?? day(), ...disposalOf() },
    ],
  };
}
