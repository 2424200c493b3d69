import { formatMoney } from '../../domain/money.ts';
import type { StoreInfo } from '../../domain/records/installation.ts';
import type { Sale, SaleItem } from '../../domain/records/sale.ts';
import { unitLabelFor } from '../../domain/units.ts';
import { html } from '../core/html.ts';
import { drawPdf } from '../core/pdf.ts';
import { fromBase, shopCurrencies } from '../core/rates.ts';

const texts = {
  saleInvoice: ['Sale Invoice', 'فاتورة بيع'],
  returnReceipt: ['Return Receipt', 'إيصال إرجاع'],
  againstInvoice: ['Against invoice', 'عن الفاتورة'],
  date: ['Date', 'التاريخ'],
  client: ['Client', 'الزبون'],
  taxNumber: ['Tax No.', 'الرقم الضريبي'],
  product: ['Product', 'المادة'],
  quantity: ['Quantity', 'الكمية'],
  unit: ['Unit', 'الوحدة'],
  unitPrice: ['Unit Price', 'سعر الوحدة'],
  itemTotal: ['Item Total', 'الإجمالي'],
  discount: ['Discount', 'الحسم'],
  settlementDiscount: ['Settlement discount', 'حسم تسوية'],
  rounding: ['Rounding', 'التقريب'],
  total: ['Total', 'المجموع'],
  totalReturned: ['Total returned', 'مجموع المرتجع'],
  refundedInCash: ['Refunded in cash', 'رُدّ نقداً'],
  creditedToAccount: ['Credited to account', 'قُيّد في الحساب'],
  paid: ['Paid', 'المدفوع'],
  remainingDebt: ['Remaining / Debt', 'المتبقي / الدين'],
  note: ['Note', 'ملاحظة'],
  thankYou: ['Thank you, visit again!', 'شكراً لزيارتكم، أهلاً بكم مجدداً!'],
  cancelled: [
    'CANCELLED — this document is void and nothing is owed on it',
    'ملغاة — هذا المستند لاغٍ ولا يترتب عليه أي مبلغ',
  ],
} as const;

export type Letterhead = Partial<Pick<StoreInfo, 'appName' | 'address' | 'taxNumber'>> & { phones: string[] };
type Row = [text: keyof typeof texts, value: string, style?: string];

/** A sale or return as a page to keep, in the currency that it was made in. */
export function invoicePdf(sale: Sale, language: 'en' | 'ar', shopInfo: Letterhead): Promise<Buffer> {
  const t = (key: keyof typeof texts) => texts[key][language === 'ar' ? 1 : 0];
  const shop = shopCurrencies();
  const code = sale.currencyMode ?? shop.base;
  const money = (amount: number) => formatMoney(shop, amount, code, language, true);
  const converted = (base: number) => fromBase(shop, base, code, sale.currencyRate ?? 1);
  const title = `${t(sale.type === 'RETURN' ? 'returnReceipt' : 'saleInvoice')} #${sale.id}`;

  const line = (item: SaleItem, index: number) => html`
    <tr>
      <td>${index + 1}</td>
      <td><bdi>${item.customName ?? item.productName}</bdi></td>
      <td class="number">${item.quantity}</td>
      <td>${unitLabelFor(item.packaging?.name ?? item.baseUnit, language)}</td>
      <td class="number"><bdi dir="ltr">${money(converted(item.priceAtSale))}</bdi></td>
      <td class="number"><bdi dir="ltr">${money(converted(item.totalPrice))}</bdi></td>
    </tr>
  `;
  const total = ([text, value, style]: Row) => html`
    <tr class="${style}">
      <td colspan="5">${t(text)}</td>
      <td class="number"><bdi dir="ltr">${value}</bdi></td>
    </tr>
  `;
  return drawPdf({
    title,
    rightToLeft: language === 'ar',
    styles,
    body: html`
      <header>
        <strong dir="auto">${shopInfo.appName}</strong>
        <address>
          ${shopInfo.address && html`<div dir="auto">${shopInfo.address}</div>`}
          ${shopInfo.phones.length > 0 && html`<div dir="ltr">${shopInfo.phones.join(' / ')}</div>`}
          ${shopInfo.taxNumber && html`<div>${t('taxNumber')}: <bdi>${shopInfo.taxNumber}</bdi></div>`}
        </address>
      </header>
      ${sale.status === 'CANCELLED' && html`<p class="cancelled">${t('cancelled')}</p>`}
      <section>
        <div>
          <h1>${title}</h1>
          ${sale.originalSaleId && html`<p>${t('againstInvoice')} #${sale.originalSaleId}</p>`}
        </div>
        <dl>
          <dt>${t('date')}</dt>
          <dd><bdi dir="ltr">${sale.saleDate.slice(0, 16).replace('T', ' ')}</bdi></dd>
          ${
            sale.clientName &&
            html`<dt>${t('client')}</dt>
              <dd dir="auto">${sale.clientName}</dd>`
          }
        </dl>
      </section>
      <table>
        <thead>
          <tr>
            <th>#</th>
            <th>${t('product')}</th>
            <th class="number">${t('quantity')}</th>
            <th>${t('unit')}</th>
            <th class="number">${t('unitPrice')}</th>
            <th class="number">${t('itemTotal')}</th>
          </tr>
        </thead>
        <tbody>
          ${sale.items?.map(line)}
        </tbody>
        <tfoot>
          ${totals(sale, money, base => money(converted(base))).map(total)}
        </tfoot>
      </table>
      ${sale.notes && html`<p class="note" dir="auto"><b>${t('note')}</b><br />${sale.notes}</p>`}
      <p class="thanks">${t('thankYou')}</p>
    `,
  });
}

type Format = (amount: number) => string;

function totals(sale: Sale, own: Format, base: Format): Row[] {
  const paid = sale.paidAmount ?? 0;
  const total = sale.baseAmount ?? 0;
  if (sale.type === 'RETURN') {
    return [
      ['totalReturned', own(sale.totalAmount), 'grand'],
      ...some('refundedInCash', paid, base),
      ...some('creditedToAccount', total - paid, base),
    ];
  }
  return [
    ...some('discount', -(sale.discountAmount ?? 0), base),
    ...some('settlementDiscount', -(sale.settlementDiscountAmount ?? 0), base),
    ...some('rounding', sale.roundingAmount ?? 0, base),
    ['total', own(sale.totalAmount), 'grand'],
    ['paid', own(sale.paidAmountDisplayTotal ?? sale.totalAmount)],
    ...some('remainingDebt', Math.max(0, total - paid - (sale.returnedDebtReduction ?? 0)), base),
  ];
}

/** A row only where there is something to say. */
const some = (text: keyof typeof texts, amount: number, format: Format): Row[] =>
  Math.abs(amount) > 0.0001 ? [[text, format(amount)]] : [];

const styles = `
  @page { size: A4; margin: 18mm; }
  body { margin: 0; font: 9.5pt/1.5 Document, sans-serif; color: #1c2430; }
  header, section { display: flex; justify-content: space-between; gap: 8mm; }
  header { padding-block-end: 4mm; border-block-end: 1px solid #d5dae1; font-size: 14pt; }
  address { font: 8pt/1.6 Document, sans-serif; text-align: end; color: #5b6675; }
  section { margin-block: 8mm 6mm; align-items: start; }
  h1 { margin: 0; font-size: 20pt; }
  section p { margin: 0; color: #5b6675; }
  dl { display: grid; grid-template-columns: auto auto; gap: 1mm 6mm; margin: 0; padding: 3mm 4mm; background: #f2f5f8; border-radius: 2mm; }
  dt { color: #5b6675; }
  dd { margin: 0; font-weight: 700; text-align: end; }
  table { width: 100%; border-collapse: collapse; }
  th, td { padding: 2mm 2.5mm; text-align: start; }
  th { background: #1c2430; color: #fff; font-weight: 700; }
  tbody tr { border-block-end: 1px solid #e6eaef; break-inside: avoid; }
  .number, tfoot td { text-align: end; white-space: nowrap; }
  .grand { font-size: 12pt; font-weight: 700; }
  .cancelled { margin-block: 4mm 0; padding: 2mm; background: #b3261e; color: #fff; font-weight: 700; text-align: center; }
  .note { padding: 3mm 4mm; background: #f2f5f8; border-radius: 2mm; white-space: pre-line; }
  .thanks { margin-block-start: 10mm; text-align: center; font-weight: 700; }
`;
