import { amountsIn, formatDay, ltr } from '../../../domain/documents/formats.ts';
import { html } from '../../../domain/documents/html.ts';
import { heading, letterhead, noteBlock, pageDocument, pageFooter } from '../../../domain/documents/page.ts';
import { quotationStatusKeys, quotationTexts } from '../../../domain/documents/quotation-texts.ts';
import { type Stationery, textsIn } from '../../../domain/documents/stationery.ts';
import { table } from '../../../domain/documents/table.ts';
import { documentTexts } from '../../../domain/documents/texts.ts';
import { formatPriceOfOne } from '../../../domain/money.ts';
import { type Quotation, type QuotationItem } from '../../../domain/records/quotation.ts';
import { printTexts } from './texts.ts';

/** A price offer for a client, in the currency that it was written in. */
export function priceOffer(quotation: Quotation, stationery: Stationery): string {
  const t = textsIn({ ...printTexts, ...documentTexts, ...quotationTexts }, stationery);
  const money = amountsIn(quotation.currencyMode, stationery);
  const priceOfOne = ({ unitPrice, quantity }: QuotationItem) =>
    ltr(
      formatPriceOfOne(
        stationery.currencies,
        unitPrice,
        quantity,
        quotation.currencyMode,
        stationery.language,
      ),
    );
  const { clientName, clientPhone } = quotation;
  return pageDocument(stationery, 'A4', {
    title: `Price Offer ${quotation.referenceNumber}`,
    styles,
    body: html`
      ${letterhead(stationery)}
      ${heading({
        title: 'عرض سعر / Price Offer',
        meta: [
          ['#', ltr(quotation.referenceNumber)],
          [t('date'), formatDay(quotation.createdAt)],
          [t('validUntil'), quotation.validityDate && formatDay(quotation.validityDate)],
          [t('quotationStatus'), t(quotationStatusKeys[quotation.status])],
        ],
      })}
      ${
        (clientName || clientPhone) &&
        html`<p class="client">
          ${t('offerFor')}: <b><bdi>${clientName}</bdi></b> ${clientPhone && ltr(clientPhone)}
        </p>`
      }
      ${table<QuotationItem>(
        quotation.items ?? [],
        [
          ['#', 'faint', (_item, index) => index + 1],
          [t('description'), 'name', item => html`<bdi>${item.description || item.productName}</bdi>`],
          [t('quantity'), 'number', item => ltr(item.quantity)],
          [t('unitPrice'), 'number', priceOfOne],
          [t('total'), 'number strong', item => money(item.totalPrice)],
        ],
        { totals: [[t('grandTotal'), money(quotation.totalAmount), 'grand']] },
      )}
      <div class="remarks">${noteBlock(quotation.notes, stationery)}</div>
      ${pageFooter(stationery)}
    `,
  });
}

const styles = `
  .client { margin-bottom: 4mm; font-size: 10.5pt; }
  @media screen { body { max-width: calc(var(--room) + 16mm); margin-inline: auto; padding: 8mm; } }
  /* On a phone it is as wide as the screen. */
  @media screen and (width <= 40em) {
    body { --room: calc(100vw - 8mm); max-width: none; padding: 4mm; }
    .iv-top, .heading { flex-wrap: wrap; gap: 3mm; }
    .contact { max-width: 100%; }
    .contact p { justify-content: flex-start; }
    h1 { font-size: 16pt; }
  }
`;
