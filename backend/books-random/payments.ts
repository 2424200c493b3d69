import { value } from '../core/db.ts';
import type { Events, RandomShop } from './shop.ts';

const openPurchase = () => value<number>('SELECT id FROM purchases WHERE remaining > 0 ORDER BY id DESC');

export const paymentsEvents = ({
  now,
  chance,
  pick,
  between,
  currency,
  amountIn,
  clients,
  supplier,
  anySale,
  anyOf,
  random,
}: RandomShop): Events => {
  return {
    pay: async () => {
      const money = currency();
      const clientId = pick(clients);
      const saleId = chance(0.4) ? anySale(`client_id = ${clientId} AND remaining > 0`) : undefined;
      return [
        'POST',
        '/payments',
        {
          ...{ ...money, totalAmount: amountIn(money.currencyMode, between(0.5, 30)) },
          ...(saleId || chance(0.8)
            ? { type: 'IN', clientId, saleId }
            : { type: 'OUT', supplierId: supplier }),
          ...(chance(0.1) && {
            paymentDate: new Date(now() - 86_400_000 * random()).toISOString().slice(0, 19),
          }),
        },
      ];
    },
    payForPurchase: async () => {
      const money = currency();
      return [
        'POST',
        '/payments',
        {
          ...{ ...money, totalAmount: amountIn(money.currencyMode, between(0.5, 30)) },
          ...{ type: 'OUT', supplierId: supplier, purchaseId: chance(0.5) ? openPurchase() : undefined },
        },
      ];
    },
    waivePurchase: async () => [
      'POST',
      `/suppliers/${supplier}/adjustments`,
      { purchaseId: openPurchase(), type: chance(0.5) ? 'FX_DIFFERENCE' : undefined },
    ],
    unlink: async () => ['POST', `/payments/${anyOf('payments')}/unlink`, {}],
    cancelPayment: async () => ['POST', `/payments/${anyOf('payments')}/cancel`, { reason: 'wrong' }],
    adjustBalance: async () => {
      const money = currency();
      const isRefund = chance(0.2);
      return [
        'POST',
        pick([...clients.map(id => `/clients/${id}`), `/suppliers/${supplier}`]) + '/adjustments',
        {
          ...{ ...money, amount: amountIn(money.currencyMode, between(0.1, 5)), cashRefund: isRefund },
          direction: pick(['DEBIT', 'CREDIT']),
          type: pick(['CREDIT_MEMO', 'DEBIT_MEMO', 'CORRECTION', 'FX_DIFFERENCE']),
        },
      ];
    },
    writeOff: async () => {
      const saleId = anySale('remaining > 0 AND returned < total');
      const client = value<number>('SELECT client_id FROM sales WHERE id = :saleId', { saleId }) ?? 1;
      const type = chance(0.5) ? 'FX_DIFFERENCE' : undefined;
      return ['POST', `/clients/${client}/adjustments`, { saleId, type }];
    },
  };
};
