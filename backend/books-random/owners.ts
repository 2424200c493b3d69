import { value } from '../core/db.ts';
import type { Events, RandomShop } from './shop.ts';

export function ownersEvents({
  pick,
  between,
  currency,
  amountIn,
  someDay,
  partner,
  otherPartner,
  anyOf,
}: RandomShop): Events {
  const anyCapital = () => {
    const id = anyOf('owner_transactions');
    const owner = value<number>('SELECT shareholder_id FROM owner_transactions WHERE id = :id', { id });
    return `${owner ?? 1}/transactions/${id || 1}`;
  };
  return {
    moveCapital: async () => {
      const money = currency();
      const what = pick([`${partner}/contributions`, `${partner}/withdrawals`, 'withdrawals/split']);
      return [
        'POST',
        `/accounting/shareholders/${what}`,
        { ...money, amount: amountIn(money.currencyMode, between(0.1, 40)), transactionDate: someDay() },
      ];
    },
    changeCapital: async () => {
      const money = currency();
      return [
        'PUT',
        `/accounting/shareholders/${anyCapital()}`,
        {
          ...{ ...money, amount: amountIn(money.currencyMode, between(0.1, 40)) },
          ...{ shareholderId: pick([partner, otherPartner]), transactionDate: someDay() },
        },
      ];
    },
    cancelCapital: async () => ['POST', `/accounting/shareholders/${anyCapital()}/cancel`, { reason: 'x' }],
  };
}
