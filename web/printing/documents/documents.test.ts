import { type Browser, type Page, launch } from 'puppeteer-core';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { type PageSize } from '../../../domain/documents/page-styles.ts';
import { saleInvoice } from '../../../domain/documents/sale-invoice.ts';
import { type Stationery } from '../../../domain/documents/stationery.ts';
import { detailedSummaryPage, simpleSummaryPage } from './cash-book-page.ts';
import { detailedSummaryRoll, simpleSummaryRoll } from './cash-book-roll.ts';
import * as shop from './fixtures.ts';
import { kitchenTicket } from './kitchen-ticket.ts';
import { pricePage, priceRoll } from './price-sheets.ts';
import { purchaseInvoice } from './purchase-invoice.ts';
import { purchaseReceipt } from './purchase-receipt.ts';
import { type RollWidth } from './roll.ts';
import { saleReceipt } from './sale-receipt.ts';
import { statementPage } from './statement-page.ts';
import { statementRoll } from './statement-roll.ts';
import { stocktakePage, stocktakeRoll } from './stocktake-sheets.ts';

let browser: Browser;
let page: Page;
beforeAll(async () => {
  const executablePath = process.env.SARVO_BROWSER || '/usr/bin/chromium';
  browser = await launch({ executablePath, args: process.getuid?.() === 0 ? ['--no-sandbox'] : [] });
  page = await browser.newPage();
});
afterAll(() => browser?.close());

const order = {
  tableLabel: '7',
  orderNumber: 0,
  lines: [{ productName: 'بيتزا مارغريتا', quantity: 3, sentQuantity: 1, notes: 'بدون زيتون' }],
};
const dearSale = shop.sale({
  clientName: 'أبو محمد الحلبي',
  totalAmount: 1_234_567_890,
  paymentStatus: 'PARTIAL',
  paidAmountDisplayTotal: 1_000_000_000,
});

/** Each document with a text that must stand on it. */
const rolls: Record<string, [draw: (stationery: Stationery, width: RollWidth) => string, text: string]> = {
  'sale receipt': [(s, width) => saleReceipt(dearSale, s, width), '234,567,890'],
  'purchase receipt': [(s, width) => purchaseReceipt(shop.purchase(), s, width), '$275.00'],
  'kitchen ticket': [(s, width) => kitchenTicket(order, s, width), '× 2'],
  statement: [(s, width) => statementRoll(shop.statement(), s, width), '−'],
  'count sheet': [(s, width) => stocktakeRoll(shop.countSheet(), s, width), '#12'],
  'price sheet': [(s, width) => priceRoll(shop.priceSheet(), s, width), '$2.90'],
  'detailed summary': [(s, width) => detailedSummaryRoll(shop.daySummary(), s, width), '269,500'],
  'simple summary': [(s, width) => simpleSummaryRoll(shop.daySummary(), s, width), '3,900,000'],
};
const pages: Record<string, [draw: (stationery: Stationery, size: PageSize) => string, text: string]> = {
  'sale invoice': [(s, size) => saleInvoice(dearSale, s, { size, balanceToday: 5000 }), '234,567,890'],
  'purchase invoice': [(s, size) => purchaseInvoice(shop.purchase(), s, { size }), '$470.40'],
  statement: [(s, size) => statementPage(shop.statement(), s, size), '800,000'],
  'count sheet': [(s, size) => stocktakePage(shop.countSheet(), s, size), '#12'],
  'price sheet': [(s, size) => pricePage(shop.priceSheet(), s, size), '$2.90'],
  'detailed summary': [(s, size) => detailedSummaryPage(shop.daySummary(), s, size), '269,500'],
  'simple summary': [(s, size) => simpleSummaryPage(shop.daySummary(), s, size), '3,900,000'],
};

/** What is drawn outside the paper, and all text. `width` is that between the margins, in millimetres. */
async function look(markup: string, width: number) {
  const pixels = Math.floor((width * 96) / 25.4);
  await page.setViewport({ width: pixels, height: 600 });
  await page.setContent(markup);
  return page.evaluate(() => {
    const paper = document.body.getBoundingClientRect();
    const outside = [...document.body.querySelectorAll('*')].filter(element => {
      const { left, right } = element.getBoundingClientRect();
      return left < paper.left - 1 || right > paper.right + 1;
    });
    return {
      outside: outside.map(element => element.outerHTML.slice(0, 200)),
      width: paper.width,
      text: document.body.innerText.replaceAll('\u00a0', ' '),
    };
  });
}

describe.each(['ar', 'en'] as const)('in %s', language => {
  const stationery = shop.stationery(language, {
    shopName: 'Fish & <b>Chips</b>',
    logo: 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"/>',
  });

  test.each(Object.entries(rolls))('a %s fits its roll', async (name, [draw, text]) => {
    for (const width of [58, 72] as const) {
      const seen = await look(draw(stationery, width), 80);
      expect(seen.outside).toEqual([]);
      expect(seen.width).toBeCloseTo((width * 96) / 25.4, 0);
      expect(seen.text).toContain(text);
      if (/receipt|sheet/.test(name)) expect(seen.text).toContain('Fish & <b>Chips</b>');
    }
  });

  test.each(Object.entries(pages))('a %s fits its page', async (_name, [draw, text]) => {
    for (const [size, width] of [
      ['A4', 174],
      ['A5', 128],
    ] as const) {
      const seen = await look(draw(stationery, size), width);
      expect(seen.outside).toEqual([]);
      expect(seen.text).toContain(text);
      expect(seen.text).toContain('Fish & <b>Chips</b>');
    }
  });
});
