import { type AccountType, type ChartAccount } from '../../domain/records/accounting.ts';

interface ChartRow {
  account: ChartAccount;
  depth: number;
  hasParts: boolean;
}

const GROUPS = [
  ['accAssets', ['ASSET']],
  ['accLiabilities', ['LIABILITY']],
  ['accEquity', ['EQUITY']],
  ['accRevenue', ['REVENUE', 'CONTRA_REVENUE']],
  ['accExpenses', ['EXPENSE']],
] as const satisfies readonly (readonly [string, readonly AccountType[]])[];

/** The accounts by type, each below the one it belongs to. What belongs to a collapsed account is left out. */
export const chartGroups = (accounts: readonly ChartAccount[], collapsed: ReadonlySet<string>) =>
  GROUPS.flatMap(([title, types]) => {
    const own = accounts.filter(({ type }) => (types as readonly AccountType[]).includes(type));
    return own.length ? [{ title, type: types[0], rows: rowsOf(own, collapsed) }] : [];
  });

function rowsOf(accounts: readonly ChartAccount[], collapsed: ReadonlySet<string>): ChartRow[] {
  const codes = new Set(accounts.map(({ code }) => code));
  const parentOf = ({ code, parentCode }: ChartAccount) =>
    parentCode && parentCode !== code && codes.has(parentCode) ? parentCode : '';
  const parts = Map.groupBy(accounts, parentOf);
  const below = (parent: string, depth: number): ChartRow[] =>
    (parts.get(parent) ?? []).flatMap(account => [
      { account, depth, hasParts: parts.has(account.code) },
      ...(collapsed.has(account.code) ? [] : below(account.code, depth + 1)),
    ]);
  return below('', 0);
}
