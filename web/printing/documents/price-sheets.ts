import { type PrintableWidth } from '../../../domain/papers.ts';
import { NAME_WIDTH, columnWidth, fitted } from '../../../domain/documents/fitting.ts';
import { ltr } from '../../../domain/documents/formats.ts';
import { html } from '../../../domain/documents/html.ts';
import { type PageSize } from '../../../domain/documents/page-styles.ts';
import { pageDocument, pageFooter } from '../../../domain/documents/page.ts';
import { type Stationery, textsIn } from '../../../domain/documents/stationery.ts';
import {
  type PricePoint,
  type PurchasePriceSheet,
  type PurchasePriceSheetRow,
} from '../shared/purchase-price-sheet.ts';
import { divider, rollDocument } from './roll.ts';
import { printDate, sheetLetterhead, sheetStyles } from './sheet.ts';
import { printTexts } from './texts.ts';

export function pricePage(sheet: PurchasePriceSheet, stationery: Stationery, size: PageSize): string {
  const t = textsIn(printTexts, stationery);
  const title = t('ppPrintTitle');

  const pricePoint = (point: PricePoint | null | undefined, note: string, rows = 1) =>
    point
      ? html`
          <td class="number group" rowspan="${rows}">
            ${ltr(point.price)} ${point.paid && html`<div class="paid"><bdi>${point.paid}</bdi></div>`}
          </td>
          <td rowspan="${rows}">${ltr(point.date)}</td>
          <td class="supplier" rowspan="${rows}"><bdi>${point.supplier}</bdi></td>
        `
      : html`<td class="group missing" colspan="3" rowspan="${rows}">${note}</td>`;

  const row = (line: PurchasePriceSheetRow) => {
    const ever = sheet.showEver && line.ever;
    const rows = ever ? 2 : 1;
    return html`
      <tr>
        <td class="faint" rowspan="${rows}">${line.no}</td>
        <td class="name" rowspan="${rows}">
          <b><bdi>${line.name}</bdi></b>
          <div class="per">${t('ppPer')} ${line.unit}</div>
        </td>
        <td class="number" rowspan="${rows}"><bdi>${line.stock}</bdi></td>
        <td class="number" rowspan="${rows}">${ltr(line.currentCost)}</td>
        ${pricePoint(line.cheapest, line.note)} ${pricePoint(line.last, line.note, rows)}
      </tr>
      ${
        ever &&
        html`<tr class="ever">
          <td class="group" colspan="3">
            ${t('ppCheapestEver')}: ${ltr(ever.price)} ·
            ${ltr(ever.date)}${ever.supplier && html` · <bdi>${ever.supplier}</bdi>`}
          </td>
        </tr>`
      }
    `;
  };

  const pointWidths = (points: readonly (PricePoint | null | undefined)[]) => [
    columnWidth([t('ppColPrice'), ...points.map(point => point && [ltr(point.price), point.paid])]),
    columnWidth(points.map(point => point && ltr(point.date))),
    SUPPLIER_WIDTH,
  ];
  const widths = [
    columnWidth([sheet.rows.length]),
    NAME_WIDTH,
    columnWidth([t('ppColStock'), ...sheet.rows.map(({ stock }) => stock)]),
    columnWidth([t('ppColCurrentCost'), ...sheet.rows.map(({ currentCost }) => ltr(currentCost))]),
    ...pointWidths(sheet.rows.map(({ cheapest }) => cheapest)),
    ...pointWidths(sheet.rows.map(({ last }) => last)),
  ];

  const priceColumns = html`
    <th class="number group">${t('ppColPrice')}</th>
    <th>${t('ppColDate')}</th>
    <th>${t('ppColSupplier')}</th>
  `;

  return pageDocument(stationery, size, {
    title,
    styles: sheetStyles(stationery) + pageStyles + (size === 'A4' ? widePage : ''),
    body: html`
      ${sheetLetterhead(stationery, title, [
        html`${t('ppPeriod')}: ${ltr(sheet.periodLabel)}`,
        sheet.rateNote,
        html`${t('stmtPrintDate')}: ${printDate()}`,
      ])}
      <p class="caption">
        ${sheet.filterCaption && html`<bdi>${sheet.filterCaption}</bdi> — `}
        ${t('ppItemsCount', { n: sheet.rows.length })} · ${t('ppPriceBasis')}
      </p>
      <table style="${fitted(widths)}">
        <thead>
          <tr>
            <th rowspan="2">#</th>
            <th rowspan="2">${t('ppColItem')}</th>
            <th class="number" rowspan="2">${t('ppColStock')}</th>
            <th class="number" rowspan="2">${t('ppColCurrentCost')}</th>
            <th class="group over" colspan="3">${t('ppColCheapest')}</th>
            <th class="group over" colspan="3">${t('ppColLast')}</th>
          </tr>
          <tr>
            ${priceColumns} ${priceColumns}
          </tr>
        </thead>
        <tbody>
          ${sheet.rows.map(row)}
        </tbody>
      </table>
      ${pageFooter(stationery)}
    `,
  });
}

const SUPPLIER_WIDTH = 6;

const pageStyles = `
  body { min-height: 0; --type: 8pt; }
  .sheet-title h1 { font-size: 15pt; }
  .caption { margin-bottom: 3mm; font-size: 8.5pt; }
  th { white-space: normal; vertical-align: bottom; }
  td { vertical-align: top; }
  .supplier { min-width: ${SUPPLIER_WIDTH}em; overflow-wrap: anywhere; }
  .number { width: auto; }
  .over { text-align: center; }
  .group { border-inline-start: 1px solid #cfd6de; }
  td.number.group > bdi { font-weight: 700; }
  .per, .paid, .ever { font-size: 0.87em; color: #6b7686; }
  .missing { text-align: center; color: #6b7686; }
  tr:has(+ .ever) { border-bottom: 0; break-after: avoid; }
  .ever td { padding-top: 0; color: #0f766e; }
  footer { margin-top: 4mm; }
`;

const widePage = '@page { margin: 10mm; } body { --room: 190mm; }';

export function priceRoll(sheet: PurchasePriceSheet, stationery: Stationery, width: PrintableWidth): string {
  const t = textsIn(printTexts, stationery);
  const title = t('ppPrintTitle');

  const priceLine = (label: string, point: PricePoint | null | undefined) =>
    point &&
    html`<p class="price">
      <b>${label}:</b> ${ltr(point.price)} ·
      ${ltr(point.date)}${point.supplier && html` · <bdi>${point.supplier}</bdi>`}
      ${point.paid && html`<small>(<bdi>${point.paid}</bdi>)</small>`}
    </p>`;

  return rollDocument(stationery, width, {
    title,
    styles: rollStyles,
    body: html`
      <header class="r-center">
        <p class="r-shop"><bdi>${stationery.shopName}</bdi></p>
        <h1>${title}</h1>
        <p>${t('ppPeriod')}: ${ltr(sheet.periodLabel)}</p>
        ${sheet.rateNote && html`<p>${sheet.rateNote}</p>`}
        <p>${t('stmtPrintDate')}: ${printDate()}</p>
        ${sheet.filterCaption && html`<p>${sheet.filterCaption}</p>`}
        <p>${t('ppPriceBasis')}</p>
      </header>
      ${divider}
      ${sheet.rows.map(
        line => html`
          <section>
            <p>
              <b>${line.no}. <bdi>${line.name}</bdi></b> <small>— ${t('ppPer')} ${line.unit}</small>
            </p>
            <p class="r-item-sku">
              ${t('ppColStock')}: <bdi>${line.stock}</bdi> · ${t('ppColCurrentCost')}:
              ${ltr(line.currentCost)}
            </p>
            ${priceLine(t('ppColCheapest'), line.cheapest)}
            ${sheet.showEver && priceLine(t('ppCheapestEver'), line.ever)}
            ${priceLine(t('ppColLast'), line.last)}
            ${line.note && html`<p class="r-item-sku">${line.note}</p>`}
          </section>
        `,
      )}
    `,
  });
}

const rollStyles = `
  body { font-size: 9.5pt; }
  header { font-size: 8.5pt; }
  h1 { margin-top: 1mm; font-size: 9.5pt; }
  section { padding-block: 1.5mm; border-bottom: 1px dotted #000; break-inside: avoid; }
  small { font-size: 7.5pt; }
  .price { font-size: 8.5pt; }
`;
