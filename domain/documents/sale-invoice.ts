import type { Sale, SaleItem } from '../records/sale.ts';
import { formatMoment, ltr, moneyOf, numberOf } from './formats.ts';
import { html } from './html.ts';
import type { PageSize } from './page-styles.ts';
import {
  accountBlock,
  banners,
  heading,
  letterhead,
  noteBlock,
  pageDocument,
  pageFooter,
  revisionStamp,
  totalRows,
} from './page.ts';
import { nameOf, saleTotalRows, unitOf } from './sale.ts';
import { balanceLines, isPaidInFull } from './settlement.ts';
import { type Stationery, textsIn } from './stationery.ts';
import { documentTexts } from './texts.ts';

export interface SaleInvoiceOptions {
  size?: PageSize;
  tableNumber?: string;
  /** What the client owes today, in the base currency. */
  balanceToday?: number | null;
}

/** A sale or return as a page, in the currency that it was made in. */
export function saleInvoice(
  sale: Sale,
  stationery: Stationery,
  { size = 'A4', tableNumber, balanceToday }: SaleInvoiceOptions = {},
): string {
  const t = textsIn(documentTexts, stationery);
  const money = moneyOf(sale, stationery);
  const isReturn = sale.type === 'RETURN';
  const title = t(isReturn ? 'returnReceiptTitle' : 'saleInvoiceTitle');
  const totals = saleTotalRows(sale, money, stationery);
  if (!isReturn && isPaidInFull(sale)) totals.push([t('paid'), t('fullyPaid'), 'settled']);

  const line = (item: SaleItem, index: number) => html`
    <tr>
      <td class="faint">${index + 1}</td>
      <td class="name"><bdi>${nameOf(item)}</bdi></td>
      <td class="number">${ltr(item.quantity)}</td>
      <td>${unitOf(item, stationery) ?? '—'}</td>
      <td class="number">${money.base(item.priceAtSale)}</td>
      <td class="number strong">${money.base(item.totalPrice)}</td>
    </tr>
  `;

  return pageDocument(stationery, size, {
    title: `${title} #${sale.id}`,
    body: html`
      ${letterhead(stationery)} ${banners(sale, stationery)}
      ${heading({
        title: html`${title} ${numberOf(sale)}`,
        stamp: revisionStamp(sale, stationery),
        subtitle:
          isReturn &&
          sale.originalSaleId &&
          html`${t('againstInvoice')} ${numberOf({ id: sale.originalSaleId })}`,
        meta: [
          [t('invoice'), numberOf(sale)],
          [t('date'), formatMoment(sale.saleDate)],
          [t('table'), tableNumber],
          [t('client'), sale.clientName],
        ],
      })}
      <table>
        <thead>
          <tr>
            <th>#</th>
            <th class="name">${t('product')}</th>
            <th class="number">${t('quantity')}</th>
            <th>${t('unit')}</th>
            <th class="number">${t('unitPrice')}</th>
            <th class="number">${t('itemTotal')}</th>
          </tr>
        </thead>
        <tbody>
          ${sale.items?.map(line)}
        </tbody>
        ${totalRows(totals, 6)}
      </table>
      <div class="remarks">
        ${
          sale.status !== 'CANCELLED' &&
          accountBlock(
            balanceLines(sale.clientBalanceBefore, sale.clientBalanceAfter, balanceToday, sale.saleDate),
            money,
            stationery,
          )
        }
        ${noteBlock(sale.notes, stationery)}
      </div>
      <p class="thanks">${t('receiptThankYou')}</p>
      ${pageFooter(stationery)}
    `,
  });
}
