import { round6, roundIn, sumOf } from '../../domain/money.ts';
import { ACCOUNTS } from '../books/accounts.ts';
import { all } from '../core/db.ts';
import { shopCurrencies } from '../core/rates.ts';

export interface Partner {
  id: number;
  name: string;
  percentage: number;
}

/** What of the shop's equity is somebody's without being in his capital yet. */
interface OpenEquity {
  /** Of the profit that no closed year has handed out. */
  profit: number;
  /** Of opening balances and whatever else nobody has in particular. */
  other: number;
}

export interface Share extends OpenEquity {
  partner: Partner;
}

/** Days on which the shop had the same owners, and what each earned on them. The last day belongs to the next ones. */
export interface Stretch {
  first: string;
  last: string;
  shares: Share[];
}

/**
 * Divides what the books hold at the end of a day among those who owned the shop when it came about. Before anybody was
 * named, it was the first ones' already; while nobody is, it stays with those before.
 */
export function stretchesUntil(day: string): Stretch[] {
  const stretches = ownedStretches();
  const earned = all<OpenEquity & { stretch: number }>(
    `SELECT r.key AS stretch,
            round(-sum(iif(section IS NOT NULL AND NOT closing AND day > closed, amount, 0)), 6) + 0.0 AS profit,
            round(-sum(iif(a.type = 'EQUITY', amount, 0)), 6) + 0.0 AS other
     FROM json_each(:stretches) r
     JOIN (SELECT coalesce(max(year), 0) || '-12-31' AS closed FROM closed_years)
     CROSS JOIN account_days d ON day >= r.value ->> 'first' AND day < r.value ->> 'last' AND day <= :day
     JOIN accounts a ON a.code = account AND a.code <> '${ACCOUNTS.capital}'
     GROUP BY r.key`,
    { stretches: JSON.stringify(stretches), day },
  );
  return stretches.map(({ partners, ...days }, index) => {
    const { profit, other } = earned.find(({ stretch }) => stretch === index) ?? { profit: 0, other: 0 };
    const [profits, others] = [divided(profit, partners), divided(other, partners)];
    const shares = partners.map((partner, place) => ({
      partner,
      profit: profits[place]!,
      other: others[place]!,
    }));
    return { ...days, shares };
  });
}

/** What a partner has of it, by his id. */
export function openEquity(day: string): (partner: number) => OpenEquity {
  const shares = Map.groupBy(
    stretchesUntil(day).flatMap(stretch => stretch.shares),
    ({ partner }) => partner.id,
  );
  return id => {
    const own = shares.get(id) ?? [];
    return { profit: sumOf(own, share => share.profit), other: sumOf(own, share => share.other) };
  };
}

interface Period extends Partner {
  first: string;
  last: string | null;
}

function ownedStretches() {
  const periods = all<Period>(
    `SELECT s.id, name, o.percentage, valid_from AS first, valid_to AS last
     FROM ownership_periods o JOIN shareholders s ON s.id = shareholder_id WHERE o.percentage > 0 ORDER BY s.id, o.id`,
  );
  const days = new Set(periods.flatMap(({ first, last }) => (last ? [first, last] : [first])));
  const stretches = [...days].toSorted().flatMap(first => {
    const partners = periods.filter(period => period.first <= first && (period.last ?? '~') > first);
    return partners.length ? [{ first, partners }] : [];
  });
  return stretches.map(({ first, partners }, index) => ({
    first: index ? first : '',
    last: stretches[index + 1]?.first ?? '~',
    partners: partners.map(({ id, name, percentage }): Partner => ({ id, name, percentage })),
  }));
}

/** Three thirds are 99.99, and still everything. The last one takes what rounding leaves. */
function divided(amount: number, partners: readonly Partner[]): number[] {
  const shop = shopCurrencies();
  const whole = partners.reduce((sum, { percentage }) => sum + percentage, 0);
  let rest = amount;
  return partners.map(({ percentage }, index) => {
    const isLast = index === partners.length - 1;
    const share = isLast ? rest : roundIn(shop, (amount * percentage) / whole, shop.base);
    rest = round6(rest - share);
    return share;
  });
}
