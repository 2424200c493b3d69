import type { Events, RandomShop } from './shop.ts';

export const moneyEvents = ({
  base,
  rates,
  pick,
  between,
  currency,
  amountIn,
  anyOf,
}: RandomShop): Events => ({
  spend: async () => {
    const money = currency();
    return [
      'POST',
      '/expenses',
      {
        ...money,
        category: pick(['Rent', 'Personal']),
        amount: amountIn(money.currencyMode, between(0.1, 9)),
      },
    ];
  },
  changeExpense: async () => {
    const money = currency();
    return [
      'PUT',
      `/expenses/${anyOf('expenses')}`,
      { ...money, category: 'Rent', amount: amountIn(money.currencyMode, between(0.1, 9)) },
    ];
  },
  cancelExpense: async () => ['PUT', `/expenses/${anyOf('expenses')}/cancel`, {}],
  exchange: async () => {
    const [from, to] = [currency(), currency()];
    const dollars = between(1, 20);
    return [
      'POST',
      '/currency-exchanges',
      {
        fromCurrency: from.currencyMode,
        fromRate: from.currencyRate,
        toCurrency: to.currencyMode,
        toRate: to.currencyRate,
        fromAmount: amountIn(from.currencyMode, dollars),
        toAmount: amountIn(to.currencyMode, dollars * between(0.9, 1.1)),
      },
    ];
  },
  openShift: async () => ['POST', '/shifts/open', { ...currency(), startingCash: between(0, 100) }],
  closeShift: async () => ['POST', `/shifts/${anyOf('shifts')}/close`, { ...currency(), actualCash: 1 }],
  changeRate: async () => {
    const rate = Math.round(between(8000, 13_000));
    Object.assign(rates, { [base === 'USD' ? 'SYP' : 'USD']: rate });
    return ['PUT', '/exchange-rate-settings', { rate }];
  },
  changeOwnRate: async () => {
    rates.EUR = base === 'USD' ? between(1, 1.5) : between(9000, 15_000);
    return ['PUT', '/currencies/EUR/rate', { rate: rates.EUR }];
  },
});
