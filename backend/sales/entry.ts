import type { JournalText } from '../../domain/journal.ts';
import { round6 } from '../../domain/money.ts';
import { ACCOUNTS } from '../books/accounts.ts';
import type { CashMove, Line, Posting } from '../books/posting.ts';
import type { StoredSale } from './document.ts';

/** What a sale puts into the books beside its goods. */
export type Entry = Required<Pick<Posting, 'cash' | 'party' | 'lines'>>;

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

export const withAmount = <Move extends { amount: number; value: number }>(moves: readonly Move[]): Move[] =>
  moves.filter(({ amount, value }) => amount !== 0 || value !== 0);

/** What an edit changes. At another rate the old money leaves and the new one comes, instead of a mix of both. */
export function changeOf(before: Entry, after: Entry, sameRate: boolean): Entry {
  const undone: Entry = {
    cash: before.cash.map(negated),
    party: before.party.map(negated),
    lines: before.lines.map(line => ({ ...line, value: -line.value })),
  };
  return {
    cash: sameRate ? summed([...undone.cash, ...after.cash], () => '') : [...undone.cash, ...after.cash],
    party: summed([...undone.party, ...after.party], move => String(move.client)),
    lines: [...Map.groupBy([...after.lines, ...undone.lines], line => line.account)].flatMap(([, lines]) => {
      const value = round6(lines.reduce((sum, line) => sum + line.value, 0));
      return value === 0 ? [] : [{ ...lines[0]!, value }];
    }),
  };
}

const negated = <Move extends { amount: number; value: number }>(move: Move): Move => ({
  ...move,
  amount: -move.amount,
  value: -move.value,
});

function summed<Move extends Pick<CashMove, 'amount' | 'value'>>(
  moves: readonly Move[],
  key: (move: Move) => string,
): Move[] {
  return withAmount(
    [...Map.groupBy(moves, key).values()].map(same => ({
      ...same[0]!,
      amount: round6(same.reduce((sum, move) => sum + move.amount, 0)),
      value: round6(same.reduce((sum, move) => sum + move.value, 0)),
    })),
  );
}
