import { saleInvoice } from '../../domain/documents/sale-invoice.ts';
import type { Stationery } from '../../domain/documents/stationery.ts';
import type { Language } from '../../domain/language.ts';
import type { Sale } from '../../domain/records/sale.ts';
import { documentFonts, drawPdf } from '../core/pdf.ts';
import { shopCurrencies } from '../core/rates.ts';
import { readSettings } from '../core/settings.ts';
import { receiptSettings } from '../setup/settings.service.ts';

type ContactLines = Pick<Stationery, 'phone1' | 'phone2' | 'address' | 'taxNumber'>;

/** The invoice that the screens print themselves where they can. */
export async function invoicePdf(sale: Sale, language: Language, contact: ContactLines): Promise<Buffer> {
  const stationery: Stationery = {
    ...contact,
    language,
    currencies: shopCurrencies(),
    shopName: readSettings('setup', { appName: '' }).appName,
    logo: receiptSettings.read().logo || undefined,
    fontFaces: await documentFonts(),
  };
  return drawPdf(saleInvoice(sale, stationery));
}
