import { ltr } from '../../../domain/documents/formats.ts';
import { html } from '../../../domain/documents/html.ts';
import { type PageSize } from '../../../domain/documents/page-styles.ts';
import { pageDocument, pageFooter } from '../../../domain/documents/page.ts';
import { type Stationery } from '../../../domain/documents/stationery.ts';
import { type Column, table } from '../../../domain/documents/table.ts';
import { type TableReport } from '../shared/table-report.ts';
import { sheetLetterhead, sheetStyles } from './sheet.ts';

export function reportPage(report: TableReport, stationery: Stationery, size: PageSize): string {
  const { title, lines, figures, rows, empty, note } = report;
  const columns = report.columns.map(({ heading, kind }, index): Column<string[]> => {
    const cell = ([...cells]: string[]) =>
      kind === 'number' ? ltr(cells[index]!) : html`<bdi>${cells[index]!}</bdi>`;
    return [heading, kind === 'text' ? '' : kind, cell];
  });
  return pageDocument(stationery, size, {
    title,
    styles: sheetStyles(stationery) + styles,
    body: html`
      ${sheetLetterhead(stationery, title, lines)}
      <dl class="figures">
        ${figures.map(
          ({ label, value }) =>
            html`<div>
              <dt>${label}</dt>
              <dd>${ltr(value)}</dd>
            </div>`,
        )}
      </dl>
      ${table(rows, columns, { empty })} ${note && html`<p class="caption">${note}</p>`}
      ${pageFooter(stationery)}
    `,
  });
}

const styles = `
  .figures { display: flex; flex-wrap: wrap; gap: 2mm 8mm; margin: 0 0 4mm; }
  .figures dt { font-size: 8pt; color: #4b5665; }
  .figures dd { margin: 0; font-weight: 700; }
  table + .caption { margin-top: 3mm; }
  footer { margin-top: 4mm; }
`;
