import type { Text } from '../language.ts';
import type { EquityFigures, EquityStatement } from '../records/shareholders.ts';
import { amountsIn, ltr } from './formats.ts';
import { html } from './html.ts';
import { heading, letterhead, pageDocument, pageFooter } from './page.ts';
import { type Stationery, textsIn } from './stationery.ts';
import { type Column, table } from './table.ts';
import { documentTexts } from './texts.ts';

/** What the columns are called, on the screen, on paper and in the workbook. */
export const equityTexts = {
  closingBalance: ['Closing Balance', 'الرصيد الختامي'],
  contributions: ['Contributions', 'الإيداعات'],
  currency: ['Currency', 'العملة'],
  from: ['From', 'من'],
  openingBalance: ['Opening Balance', 'الرصيد الافتتاحي'],
  profitShare: ['Profit Share', 'حصة الأرباح'],
  retainedEarningsAllocation: ['Retained Earnings Allocation', 'توزيع الأرباح المحتجزة'],
  shareholderName: ['Name', 'الاسم'],
  statementOfPartnersEquity: ['Statement of Partner’s Equity', 'قائمة حقوق الشركاء'],
  to: ['To', 'إلى'],
  total: ['Total', 'الإجمالي'],
  withdrawals: ['Withdrawals', 'المسحوبات'],
} as const satisfies Readonly<Record<string, Text>>;

/** The figures of a statement in their order. Allocations are rare, so they only stand where there are some. */
export function equityColumns({ rows, total }: EquityStatement): (keyof EquityFigures)[] {
  const isAllocated = [...rows, total].some(row => row.retainedEarningsAllocation);
  return [
    'openingBalance',
    'contributions',
    'profitShare',
    'withdrawals',
    ...(isAllocated ? (['retainedEarningsAllocation'] as const) : []),
    'closingBalance',
  ];
}

export function equityDocument(
  statement: EquityStatement,
  { from, to }: { from: string; to: string },
  stationery: Stationery,
): string {
  const t = textsIn({ ...documentTexts, ...equityTexts }, stationery);
  const { base } = stationery.currencies;
  const money = amountsIn(base, stationery, true);
  const figures = equityColumns(statement);
  const dayFirst = (day: string) => ltr(day.split('-').reverse().join('/'));
  const columns: Column<EquityStatement['rows'][number]>[] = [
    [t('shareholderName'), 'name', row => html`<bdi>${row.shareholderName}</bdi>`],
    ...figures.map((figure): Column<EquityFigures> => [t(figure), 'number', row => money(row[figure])]),
  ];
  return pageDocument(stationery, 'A4', {
    title: `${t('statementOfPartnersEquity')} ${from} – ${to}`,
    body: html`
      ${letterhead(stationery)}
      ${heading({
        title: t('statementOfPartnersEquity'),
        meta: [
          [t('from'), dayFirst(from)],
          [t('to'), dayFirst(to)],
          [t('currency'), ltr(base)],
        ],
      })}
      ${table(statement.rows, columns, {
        sums: [t('total'), ...figures.map(figure => money(statement.total[figure]))],
      })}
      ${pageFooter(stationery)}
    `,
  });
}
