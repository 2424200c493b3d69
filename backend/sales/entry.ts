import type { JournalText } from '../../domain/journal.ts';
import { round6 } from '../../domain/money.ts';
import { ACCOUNTS } from '../books/accounts.ts';
import type { Line } from '../books/posting.ts';
import { type Entry, withAmount } from '../trade/change.ts';
import type { StoredSale } from './document.ts';

export type Settled = Pick<
  StoredSale,
  'client' | 'currency' | 'subtotal' | 'total' | 'totalNative' | 'counter' | 'counterNative'
>;

export interface OtherCosts {
  /** Of what isn't kept in stock: it was an expense when it was bought. */
  untracked: number;
  /** What consignors get for their goods. */
  owed: number;
}

/** What a sale puts into the books beside its goods. */
export const saleEntry = (
  { client, currency, subtotal, total, totalNative, counter, counterNative }: Settled,
  { untracked, owed }: OtherCosts,
): Entry => ({
  cash: withAmount([{ currency, drawer: 'COLLECTED', amount: counterNative, value: counter }]),
  party: client
    ? withAmount([
        {
          client,
          currency,
          amount: round6(totalNative - counterNative),
          value: round6(total - counter),
        },
      ])
    : [],
  lines: [
    { account: ACCOUNTS.sales, value: -subtotal, text: 'journalSalesRevenue' },
    { account: ACCOUNTS.discounts, value: subtotal - total, text: 'journalSalesDiscount' },
    ...otherCosts({ untracked, owed }, 'journalConsignmentSalePayable'),
  ],
});

/** Costs that no stock movement books. */
export const otherCosts = ({ untracked, owed }: OtherCosts, owedText: JournalText): Line[] => [
  { account: ACCOUNTS.costOfGoods, value: untracked + owed, text: 'journalCogs' },
  { account: ACCOUNTS.purchasesWithoutStock, value: -untracked },
  { account: ACCOUNTS.consignmentPayable, value: -owed, text: owedText },
];
