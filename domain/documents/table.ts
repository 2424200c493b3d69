import { NAME_WIDTH, columnWidth, fitted } from './fitting.ts';
import { whole } from './formats.ts';
import { type Content, type Html, html } from './html.ts';
import type { TotalRow } from './totals.ts';

/** What stands above a column, how it looks, and what each row has in it. */
export type Column<Row> = readonly [
  heading: Content,
  style: string,
  cell: (row: Row, index: number) => Content,
];

interface TableOptions<Row> {
  totals?: readonly TotalRow[];
  /** A last row: its label, and what stands below each of the last columns. */
  sums?: readonly Content[];
  /** A further row that belongs to the one above it. */
  below?: (row: Row) => Content;
  /** Stands in the place of rows where there are none. */
  empty?: string;
}

export function table<Row>(
  rows: readonly Row[],
  columns: readonly Column<Row>[],
  { totals = [], sums = [], below, empty }: TableOptions<Row> = {},
): Html {
  const cells = rows.map((row, index) => columns.map(([, , cell]) => cell(row, index)));
  const widths = columns.map(([heading, style], column) => {
    if (style.includes('name')) return NAME_WIDTH;
    const sum = sums[column - columns.length + sums.length];
    return columnWidth([whole(heading), sum, ...cells.map(row => row[column])], style.includes('number'));
  });
  const last = columns.length - 1;
  widths[last] = Math.max(widths[last]!, totalsWidth(totals));
  return html`
    <table style="${fitted(widths)}">
      <thead>
        <tr>
          ${columns.map(([heading, style]) => html`<th class="${style}">${heading}</th>`)}
        </tr>
      </thead>
      <tbody>
        ${cells.map(
          (row, index) =>
            html`<tr>
                ${columns.map(([, style], column) => html`<td class="${style}">${row[column]}</td>`)}
              </tr>
              ${below?.(rows[index]!)}`,
        )}
        ${
          !rows.length &&
          empty &&
          html`<tr>
            <td class="empty" colspan="${columns.length}">${empty}</td>
          </tr>`
        }
        ${sums.length > 0 && sumRow(sums, columns.length)}
      </tbody>
      ${totals.length > 0 && totalRows(totals, columns.length)}
    </table>
  `;
}

const sumRow = ([label, ...sums]: readonly Content[], columns: number): Html => html`
  <tr class="sum">
    <td colspan="${columns - sums.length}">${label}</td>
    ${sums.map(sum => html`<td class="number">${sum}</td>`)}
  </tr>
`;

const totalsWidth = (totals: readonly TotalRow[]): number =>
  totals.reduce((widest, [, value, style]) => Math.max(widest, columnWidth([value]) * (style ? 1.3 : 1)), 0);

/** The foot of a table: labels over all columns but the last. */
export const totalRows = (rows: readonly TotalRow[], columns: number): Html => html`
  <tfoot>
    ${rows.map(
      ([label, value, style = '']) => html`
        <tr class="${style}">
          <td colspan="${columns - 1}">${label}</td>
          <td>${value}</td>
        </tr>
      `,
    )}
    <tr class="foot-room">
      <td colspan="${columns}"></td>
    </tr>
  </tfoot>
`;
