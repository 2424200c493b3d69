import { expect, it } from 'vitest';
import { convert } from '../../domain/money.ts';
import { shopCurrencies } from '../core/rates.ts';
import { openTestShop } from '../testing.ts';

it.each([
  ['USD', 'SYP', 500],
  ['SYP', 'USD', 0.07],
])(
  'in a shop that counts in %s, goods priced in %s cost their price times the quantity',
  async (baseCurrency, code, price) => {
    const { admin } = await openTestShop();
    const call = async (method: 'POST' | 'PUT', path: string, body: object) => {
      const answer = await admin(method, path, body);
      expect(answer.status, JSON.stringify(answer.body)).toBe(200);
      return answer.body;
    };
    const shop = { appName: 'A', phone: '', address: '', baseCurrency, secondCurrency: code };
    await call('POST', '/installation-setup/complete', shop);
    await call('PUT', '/exchange-rate-settings', { rate: 13_750 });
    const { id: productId } = await call('POST', '/products', {
      ...{ name: 'Gum', baseUnit: 'piece', categoryId: 1, openingQuantity: 9000, costPrice: 0 },
      packagings: [{ name: 'piece', conversionFactor: 1, isDefault: true }],
    });
    const unitPrice = convert(shopCurrencies(), price, code, baseCurrency, 13_750);
    const terms = { currencyMode: code, currencyRate: 13_750, discountType: 'NONE' };

    for (const quantity of [10, 100, 1000]) {
      const whole = Number((quantity * price).toFixed(2));
      const item = { productId, quantity, unitPrice };
      const paid = { ...terms, paidAmount: whole };
      const sale = await call('POST', '/sales', { ...paid, items: [item] });

      const less = await call('POST', '/sales', {
        ...terms,
        paidAmount: price,
        items: [{ ...item, quantity: 1 }],
      });
      const [line] = less.items;
      const items = [{ id: line.id, productId, quantity, unitPrice: line.priceAtSale }];
      await call('PUT', `/sales/${less.id}`, { ...paid, items });

      const order = await call('POST', '/table-orders', { tableNumber: `${quantity}` });
      await call('POST', `/table-orders/${order.id}/items`, item);
      const served = await call('POST', `/table-orders/${order.id}/checkout`, paid);

      const bought = { productId, costPerItem: unitPrice };
      const purchase = await call('POST', '/purchases', { ...terms, items: [{ ...bought, quantity: 1 }] });
      const [delivered] = purchase.items;
      const more = { ...bought, id: delivered.id, costPerItem: delivered.costPerItem, quantity };
      await call('PUT', `/purchases/${purchase.id}`, {
        ...terms,
        extraCosts: [],
        items: [more],
      });

      const edited = [
        await admin('GET', `/sales/${less.id}`),
        await admin('GET', `/purchases/${purchase.id}`),
      ];
      const totals = [sale, served, ...edited.map(({ body }) => body)].map(({ totalAmount }) => totalAmount);
      expect(totals).toEqual([whole, whole, whole, whole]);
    }
  },
);
