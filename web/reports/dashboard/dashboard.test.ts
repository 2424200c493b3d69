import { runInInjectionContext } from '@angular/core';
import { Subject } from 'rxjs';
import { describe, expect, it } from 'vitest';
import { type TextValues, fillText } from '../../../domain/fill-text.ts';
import { createServices, fakeLocalStore } from '../../core/testing.ts';
import { type CashDrawerRow } from '../../../domain/records/dashboard.ts';
import { type ExpiryAlert, type Product } from '../../../domain/records/product.ts';
import { type Sale } from '../../../domain/records/sale.ts';
import { type AlertPage, DashboardService } from '../../api/dashboard-service.ts';
import { coreTexts } from '../../core/i18n/core-texts.ts';
import { paymentStatusOf } from '../../sales/shared/payment-status.ts';
import { drawerColumns } from '../shared/cash-drawer.ts';
import { AlertPages } from './alert-pages.ts';
import { expiryRow, stockRow } from './alerts.ts';
import { dashboardTexts } from './texts.ts';
import { saleLabel } from './todays-sales.ts';

const texts = { ...coreTexts, ...dashboardTexts };
const t = (key: keyof typeof texts, values: TextValues = {}) => fillText(texts[key][0], values, 'en');

it.each<[(service: DashboardService) => { subscribe(): unknown }, string]>([
  [service => service.getDashboardStats(), '/dashboard/stats'],
  [service => service.getDashboardStats('USD', 0), '/dashboard/stats?displayCurrency=USD&todaysRate=0'],
  [service => service.getBusinessMetrics('', 5), '/dashboard/business-metrics?todaysRate=5'],
  [
    service => service.getCashDrawer('2026-03-05', 0, null),
    '/dashboard/cash-drawer?date=2026-03-05&businessDayStartHour=0',
  ],
  [service => service.getExpiryAlerts(0), '/products/expiry-alerts?withinDays=30&page=0&size=10'],
])('asks for what it was given: %s', (call, path) => {
  fakeLocalStore();
  const asked: string[] = [];
  call(createServices(request => asked.push(request.path)).get(DashboardService)).subscribe();
  expect(asked).toEqual([path]);
});

describe('alerts', () => {
  it('stay in sight while they are read again', () => {
    const answers = new Subject<AlertPage<string>>();
    const alerts = runInInjectionContext(
      createServices(),
      () =>
        new AlertPages(
          () => answers,
          () => false,
        ),
    );
    const answer = (...content: string[]) =>
      answers.next({ content, page: 0, last: true, totalElements: content.length, totalPages: 1 });
    alerts.load();
    answer('tea', 'milk');
    alerts.load();
    expect(alerts.rows()).toEqual(['tea', 'milk']);
    answer('milk');
    expect(alerts.rows()).toEqual(['milk']);
  });

  it.each([
    [-3, 'EXPIRED', 'over', 100, '3 days ago · 2 kg'],
    [0, 'CRITICAL', 'critical', 100, 'Expires today · 2 kg'],
    [1, 'CRITICAL', 'critical', 96.7, 'Expires tomorrow · 2 kg'],
    [15, 'WARNING', 'warning', 50, '15 days left · 2 kg'],
    [29, 'SOON', 'soon', 8, '29 days left · 2 kg'],
  ])('a batch with %d days left', (daysUntilExpiry, severity, level, bar, text) => {
    const alert = { daysUntilExpiry, severity, quantity: 2, baseUnit: 'kg' } as ExpiryAlert;
    const row = expiryRow(alert, t, unit => unit);
    expect([row.level, Math.round(row.bar * 10) / 10, row.text]).toEqual([level, bar, text]);
  });

  it.each([
    [0, 'over', 100, 'Out of stock'],
    [-2, 'critical', 0, '-2 left'],
    [3, 'critical', 30, '3 left'],
    [3.5, 'warning', 35, '3.5 left'],
    [12, 'warning', 100, '12 left'],
  ])('%d units in stock', (quantityInStock, level, bar, text) => {
    expect(stockRow({ quantityInStock } as Product, t)).toMatchObject({ level, bar, text });
  });
});

describe('a sale of today', () => {
  it.each<[Partial<Sale>, string]>([
    [{ type: 'RETURN', clientId: 1 }, 'NA'],
    [{ paidAmount: 0 }, 'PAID'],
    [{ clientId: 1, paidAmount: 0, paymentStatus: 'UNPAID' }, 'UNPAID'],
    [{ clientId: 1, paidAmount: 0, paymentStatus: 'PAID', status: 'CANCELLED' }, 'NA'],
    [{ clientId: 1, paidAmount: 40, paymentStatus: 'PAID', status: 'CANCELLED' }, 'PAID'],
  ])('%o is %s', (sale, status) => {
    expect(paymentStatusOf(sale as Sale)).toBe(status);
  });

  it('is first of all cancelled', () => {
    expect(saleLabel({ status: 'CANCELLED', type: 'RETURN' }).text).toBe('statusCancelled');
  });
});

describe('the cash drawer', () => {
  const nothing = { salesCount: 0, collected: 0, refunded: 0, paymentsIn: 0, paymentsOut: 0, exchangeIn: 0 };
  const more = { exchangeOut: 0, clientCashRefunds: 0, supplierCashRefunds: 0, deposits: 0, withdrawals: 0 };
  const row = (changes: Partial<CashDrawerRow>): CashDrawerRow => ({
    currencyMode: 'USD',
    ...nothing,
    ...more,
    cashOut: 0,
    purchases: 0,
    net: 0,
    ...changes,
  });
  const headings = (rows: CashDrawerRow[], exchanges = false) =>
    drawerColumns(rows, exchanges).map(({ heading }) => heading);

  it('shows a column to every currency once one of them needs it', () => {
    const usual = ['collected', 'refunded', 'cashBookCashFromSales', 'cashOut', 'purchases'];
    expect(headings([row({})])).toEqual(usual);
    expect(headings([row({})], true)).toContain('drawerExchange');
    expect(headings([row({}), row({ deposits: 5 })])).toEqual([
      ...usual.slice(0, 3),
      'drawerDeposits',
      'drawerWithdrawals',
      ...usual.slice(3),
    ]);
  });

  it.each([
    [{ exchangeIn: 5, exchangeOut: 5.0001 }, null],
    [
      { exchangeIn: 2, exchangeOut: 5 },
      { sign: '−', amount: 3 },
    ],
    [
      { exchangeIn: 5, exchangeOut: 2 },
      { sign: '+', amount: 3 },
    ],
  ])('nets exchanges: %o', (changes, expected) => {
    const column = drawerColumns([row(changes)], true).find(({ heading }) => heading === 'drawerExchange');
    expect(column?.value(row(changes))).toEqual(expected);
  });
});
