import { convert, convertToday, round6 } from '../../domain/money.ts';
import type { BusinessMetrics, DashboardStats, SafeBalanceLine } from '../../domain/records/dashboard.ts';
import { countExpiring, countLowStock } from '../catalogue/product-list.ts';
import { all, one, value } from '../core/db.ts';
import { type Actor, can } from '../core/http.ts';
import { rateInForce, shopCurrencies } from '../core/rates.ts';
import { cashDrawer } from './cash-drawer.ts';
import { businessToday, windowOf } from './days.ts';
import { resultOf } from './result.ts';

const LOW_STOCK = 10;
const SOON_DAYS = 30;

export interface CurrencyQuery {
  displayCurrency?: string;
  todaysRate?: number;
}

/** Brings base amounts, and amounts of any currency, to the one that was asked for. */
function inCurrency({ displayCurrency, todaysRate }: CurrencyQuery) {
  const shop = shopCurrencies();
  const code = displayCurrency || shop.base;
  const rate = rateInForce(shop, code, todaysRate);
  const fromBase = (amount: number) => round6(convert(shop, amount, shop.base, code, rate));
  return {
    fromBase,
    from: (amount: number, currency: string) =>
      currency === code ? amount : fromBase(convertToday(shop, amount, currency, shop.base)),
  };
}

/** The cash that should be in the drawer now, over all days. */
export function dashboardStats(actor: Actor, query: CurrencyQuery): DashboardStats {
  const maySee = can(
    actor,
    'DASHBOARD_SAFE_BALANCE',
    'PAGE_CASH_BOOK',
    'PAGE_CURRENCY_EXCHANGE',
    'PAGE_ACCOUNTING',
    'PAGE_REPORTS',
  );
  if (!maySee) return {};
  const { from } = inCurrency(query);
  const boxes = all<SafeBalanceLine>('SELECT currency, amount FROM cash_boxes ORDER BY currency');
  return {
    safeBalanceByCurrency: boxes,
    totalSafeBalance: round6(boxes.reduce((sum, box) => sum + from(box.amount, box.currency), 0)),
  };
}

/** How the current business day goes. */
export function businessMetrics(actor: Actor, query: CurrencyQuery): BusinessMetrics {
  const day = businessToday();
  const { fromBase, from } = inCurrency(query);
  const { revenue, cost, operating, wastage, gain, fx } = resultOf(day, day);
  const sales = salesFigures();
  const purchases = purchaseFigures(day);
  const profit = round6(revenue - cost);
  const metrics = {
    ...{ todayRevenue: fromBase(revenue), ...sales, ...alertCounts() },
    todayPurchaseCredit: purchases.credit,
    todayPurchasesCount: purchases.count,
  };
  if (!can(actor, 'DASHBOARD_TODAY_PERFORMANCE')) return metrics;
  return {
    ...metrics,
    todayProfit: fromBase(profit),
    todayNetProfit: fromBase(profit - operating - wastage + gain + fx),
    todayOperatingExpenses: fromBase(operating),
    todayWastageCost: fromBase(wastage),
    todayInventoryGain: fromBase(gain),
    todayFxGainLoss: fromBase(fx),
    todayPurchases: fromBase(purchases.total),
    todayCashCollected: round6(
      cashDrawer({ date: day }).reduce((sum, row) => sum + from(row.net, row.currencyMode), 0),
    ),
    outstandingClientDebt: owedBy('client_id'),
    outstandingSupplierDebt: owedBy('supplier_id'),
  };
}

function salesFigures() {
  const { start, end } = windowOf({});
  return one<Pick<BusinessMetrics, 'todayTransactions' | 'todayItemsSold' | 'todayCreditSales'>>(
    `SELECT count(*) AS todayTransactions, round(coalesce(sum(remaining), 0), 6) AS todayCreditSales,
            round(coalesce(sum((SELECT sum(quantity) FROM sale_lines WHERE sale_id = s.id)), 0), 3) AS todayItemsSold
     FROM sales s WHERE at >= :start AND at < :end AND type = 'SALE' AND status = 'ACTIVE'`,
    { start, end },
  )!;
}

/** Purchases as the books know them: what was paid at once, and what suppliers are owed for them. */
const purchaseFigures = (day: string) =>
  one<{ total: number; credit: number; count: number }>(
    `SELECT round(coalesce(sum(credit + paid), 0), 6) AS total, round(coalesce(sum(credit), 0), 6) AS credit,
            count(DISTINCT source_id) AS count
     FROM (SELECT source_id, (SELECT coalesce(sum(value), 0) FROM party_moves WHERE posting_id = p.id) AS credit,
                  (SELECT coalesce(-sum(value), 0) FROM cash_moves
                   WHERE posting_id = p.id AND drawer = 'PURCHASE') AS paid
           FROM postings p WHERE business_date = :day AND source_type = 'PURCHASE')`,
    { day },
  )!;

/** Counts of the lists that stand beside them on the page. */
function alertCounts() {
  const { soldOut, low } = countLowStock(LOW_STOCK);
  const expired = countExpiring(-1);
  return {
    outOfStockProductsCount: soldOut,
    lowStockProductsCount: low,
    expiredBatchesCount: expired,
    expiringSoonBatchesCount: countExpiring(SOON_DAYS) - expired,
  };
}

/** Credits of some don't lower what others owe. */
const owedBy = (party: 'client_id' | 'supplier_id'): number =>
  value<number>(
    `SELECT round(coalesce(sum(balance) FILTER (WHERE balance > 0), 0), 6)
     FROM (SELECT sum(value) AS balance FROM party_moves WHERE ${party} IS NOT NULL GROUP BY ${party})`,
  )!;
