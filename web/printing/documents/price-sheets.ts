import { ltr } from '../../../domain/documents/formats.ts';
import { type Content, type Html, html } from '../../../domain/documents/html.ts';
import { type PageSize } from '../../../domain/documents/page-styles.ts';
import { pageDocument, pageFooter } from '../../../domain/documents/page.ts';
import { type Stationery, textsIn } from '../../../domain/documents/stationery.ts';
import {
  type PricePoint,
  type PurchasePriceSheet,
  type PurchasePriceSheetRow,
} from '../shared/purchase-price-sheet.ts';
import { type RollWidth, divider, rollDocument } from './roll.ts';
import { printDate, sheetLetterhead, sheetStyles } from './sheet.ts';
import { printTexts } from './texts.ts';

export function pricePage(sheet: PurchasePriceSheet, stationery: Stationery, size: PageSize): string {
  const t = textsIn(printTexts, stationery);
  const title = t('ppPrintTitle');

  const ever = ({ ever }: PurchasePriceSheetRow): Html | null =>
    sheet.showEver && ever
      ? html`<div class="ever">
          ${t('ppCheapestEver')}: ${ltr(ever.price)} ·
          ${ltr(ever.date)}${ever.supplier && html` · <bdi>${ever.supplier}</bdi>`}
        </div>`
      : null;

  const pricePoint = (point: PricePoint | null | undefined, note: string, below?: Content) =>
    point
      ? html`
          <td class="number group">
            ${ltr(point.price)} ${point.paid && html`<div class="paid"><bdi>${point.paid}</bdi></div>`}
            ${below}
          </td>
          <td class="small">${ltr(point.date)}</td>
          <td class="small name"><bdi>${point.supplier}</bdi></td>
        `
      : html`<td class="group missing" colspan="3">${note}${below}</td>`;

  const row = (line: PurchasePriceSheetRow) => html`
    <tr>
      <td class="faint">${line.no}</td>
      <td class="name">
        <b><bdi>${line.name}</bdi></b>
        <div class="per">${t('ppPer')} ${line.unit}</div>
      </td>
      <td class="number"><bdi>${line.stock}</bdi></td>
      <td class="number">${ltr(line.currentCost)}</td>
      ${pricePoint(line.cheapest, line.note, ever(line))} ${pricePoint(line.last, line.note)}
    </tr>
  `;

  const priceColumns = html`
    <th class="number group">${t('ppColPrice')}</th>
    <th>${t('ppColDate')}</th>
    <th>${t('ppColSupplier')}</th>
  `;

  return pageDocument(stationery, size, {
    title,
    styles: sheetStyles(stationery) + pageStyles + (size === 'A5' ? smallTable : ''),
    body: html`
      ${sheetLetterhead(stationery, title, [
        html`${t('ppPeriod')}: ${ltr(sheet.periodLabel)}`,
        sheet.rateNote,
        html`${t('stmtPrintDate')}: ${printDate()}`,
      ])}
      <p class="caption">
        ${sheet.filterCaption && html`<bdi>${sheet.filterCaption}</bdi> — `}${sheet.rows.length}
        ${t('ppItemsCount')} · ${t('ppPriceBasis')}
      </p>
      <table>
        <colgroup>
          ${['no', 'item', 'stock', 'cost', 'first-price', 'day', 'supplier', 'price', 'day', 'supplier'].map(column => html`<col class="${column}" />`)}
        </colgroup>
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

const pageStyles = `
  @page { margin: 10mm; }
  body { min-height: 0; }
  .sheet-title h1 { font-size: 15pt; }
  .caption { margin-bottom: 3mm; font-size: 8.5pt; }
  table { font-size: 8pt; }
  th { padding: 2mm 1.5mm; font-size: 7.5pt; }
  td { padding: 1.6mm 1.5mm; vertical-align: top; }
  .number { padding-inline-start: 1.5mm; }
  .no { width: 7mm; }
  .item { width: 18%; }
  .stock, .cost, .day, .supplier { width: 9%; }
  .first-price { width: 15%; }
  .price { width: 11%; }
  .name { min-width: 0; }
  td.number > bdi { white-space: nowrap; }
  .over { text-align: center; }
  .group { border-inline-start: 1px solid #cfd6de; }
  td.number.group > bdi { font-weight: 700; }
  .small { font-size: 7.5pt; }
  .per { font-size: 7pt; color: #6b7686; }
  .paid { font-size: 6.8pt; color: #6b7686; }
  .missing { font-size: 7.5pt; text-align: center; color: #6b7686; }
  .ever { font-size: 6.8pt; color: #0f766e; }
  footer { margin-top: 4mm; }
`;

/** Ten columns don't fit across A5 in the usual type. */
const smallTable = 'table { zoom: 0.75; }';

export function priceRoll(sheet: PurchasePriceSheet, stationery: Stationery, width: RollWidth): string {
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
        <p class="r-shop">${stationery.shopName}</p>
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
