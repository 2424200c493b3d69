import { type Content, type Html, html } from './html.ts';
import type { TotalRow } from './totals.ts';

/** What stands above a column, how it looks, and what each row has in it. */
export type Column<Row> = readonly [
  heading: Content,
  style: string,
  cell: (row: Row, index: number) => Content,
];

interface TableOptions {
  totals?: readonly TotalRow[];
  /** Stands in the place of rows where there are none. */
  empty?: string;
}

export const table = <Row>(
  rows: readonly Row[],
  columns: readonly Column<Row>[],
  { totals = [], empty }: TableOptions = {},
): Html => html`
  <table>
    <thead>
      <tr>
        ${columns.map(([heading, style]) => html`<th class="${style}">${heading}</th>`)}
      </tr>
    </thead>
    <tbody>
      ${rows.map(
        (row, index) =>
          html`<tr>
            ${columns.map(([, style, cell]) => html`<td class="${style}">${cell(row, index)}</td>`)}
          </tr>`,
      )}
      ${
        !rows.length &&
        empty &&
        html`<tr>
          <td class="empty" colspan="${columns.length}">${empty}</td>
        </tr>`
      }
    </tbody>
    ${totals.length > 0 && totalRows(totals, columns.length)}
  </table>
`;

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
  </tfoot>
`;
