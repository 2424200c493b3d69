import { type PermissionKey } from '../../../domain/permissions.ts';
import { type FeatureKey } from '../config/features.ts';
import { type IconName } from '../ui/icon.ts';
import { type shopTexts } from './texts.ts';

/** What decides which entries a user sees. */
export interface NavContext {
  can(permission: PermissionKey): boolean;
  feature(feature: FeatureKey): boolean;
  isAdmin: boolean;
  shiftsEnabled: boolean;
  showTableOrders: boolean;
}

export interface NavItem {
  id: string;
  route: string;
  /** Absent where the frame chooses the name. */
  labelKey?: keyof typeof shopTexts;
  icon: IconName;
  /** Marked active only on exactly its route. */
  exact?: boolean;
  badge?: 'news' | 'purchaseDraft';
  visible(context: NavContext): boolean;
}

type Rule = NavItem['visible'];

const may =
  (permission: PermissionKey, feature?: FeatureKey): Rule =>
  context =>
    context.can(permission) && (!feature || context.feature(feature));

const admin =
  (feature: FeatureKey): Rule =>
  context =>
    context.isAdmin && context.feature(feature);

const item = (
  id: string,
  route: string,
  labelKey: NavItem['labelKey'],
  icon: IconName,
  visible: Rule,
  more: Partial<NavItem> = {},
): NavItem => ({ id, route, labelKey, icon, visible, ...more });

/**
 * Every screen that navigation can offer. A feature that is switched off may hide its entry here and still leave the page
 * open to whoever has its address: what each page asks for stands in web/pages.ts.
 */
export const NAV_ITEMS: readonly NavItem[] = [
  item('dashboard', '/dashboard', 'dashboard', 'house', may('PAGE_DASHBOARD'), { badge: 'news' }),
  item('tableOrders', '/table-orders', undefined, 'layoutGrid', context => context.showTableOrders),
  item('transactions', '/transactions', 'navSales', 'receipt', may('PAGE_TRANSACTIONS')),
  item('clients', '/clients', 'clients', 'users', may('PAGE_CLIENTS')),
  item('quotations', '/quotations', 'quotations', 'fileText', may('PAGE_QUOTATIONS', 'quotation')),
  item('repair', '/repair-tickets', 'repairNavLabel', 'wrench', may('PAGE_REPAIR', 'deviceRepair')),
  item('workers', '/workers', 'wkNav', 'idCard', may('PAGE_WORKERS', 'commissions')),
  item('appointments', '/appointments', 'apNav', 'calendarClock', ({ feature }) => feature('appointments')),
  item('priceLists', '/price-lists', 'priceLists', 'tags', may('PAGE_PRICE_LISTS')),
  item(
    'consignment',
    '/consignment',
    'consignmentTitle',
    'handshake',
    may('PAGE_CONSIGNMENT', 'consignment'),
  ),

  item('gymHome', '/gym', 'gymNavHome', 'dumbbell', may('PAGE_SUBSCRIPTIONS', 'subscriptions'), {
    exact: true,
  }),
  item(
    'gymCheckIn',
    '/gym/check-in',
    'gymNavCheckIn',
    'scanLine',
    may('PAGE_SUBSCRIPTIONS', 'subscriptions'),
  ),
  item(
    'gymMembers',
    '/gym/members',
    'gymNavMembers',
    'userCheck',
    may('PAGE_SUBSCRIPTIONS', 'subscriptions'),
  ),
  item('gymPlans', '/gym/plans', 'gymNavPlans', 'ticket', may('PAGE_SUBSCRIPTIONS', 'subscriptions')),

  item('products', '/products', 'products', 'package', may('PAGE_PRODUCTS')),
  item('services', '/services', 'navServices', 'scissors', may('PAGE_PRODUCTS')),
  item('salonGoods', '/salon-products', 'navSalonGoods', 'sprayCan', may('PAGE_PRODUCTS')),
  item('saleItems', '/sale-items', 'navSaleItems', 'shoppingBag', may('PAGE_PRODUCTS')),
  item('categories', '/categories', 'categories', 'shapes', may('PAGE_CATEGORIES')),
  item('purchases', '/purchases', 'purchases', 'shoppingCart', may('PAGE_PURCHASES', 'suppliers'), {
    badge: 'purchaseDraft',
  }),
  item('suppliers', '/suppliers', 'suppliers', 'truck', may('PAGE_SUPPLIERS', 'suppliers')),
  item(
    'stocktake',
    '/stock-reconciliation',
    'stockReconciliation',
    'clipboardCheck',
    may('PAGE_STOCK_RECONCILIATION', 'batchStocktake'),
  ),
  item(
    'manufacturing',
    '/manufacturing',
    'manufacturingTitle',
    'factory',
    may('PAGE_MANUFACTURING', 'manufacturing'),
  ),

  item('shifts', '/shifts', 'shifts', 'clock', may('PAGE_SHIFTS', 'shifts')),
  item('payments', '/payments', 'payments', 'creditCard', may('PAGE_PAYMENTS')),
  item('expenses', '/expenses', 'expenses', 'banknoteArrowDown', may('PAGE_EXPENSES')),
  item('cashBook', '/cash-book', 'cashBookTitle', 'banknote', may('PAGE_CASH_BOOK')),
  item(
    'withdrawals',
    '/withdrawals',
    'withdrawalsTitle',
    'handCoins',
    ({ isAdmin, can }) => isAdmin && can('PAGE_EXPENSES'),
  ),
  item(
    'currencyExchange',
    '/currency-exchanges',
    'currencyExchangeHistoryTitle',
    'arrowLeftRight',
    may('PAGE_CURRENCY_EXCHANGE', 'currencyExchange'),
  ),

  item('reports', '/reports', 'reports', 'chartColumn', may('PAGE_REPORTS', 'reports'), { exact: true }),
  item(
    'purchasePrices',
    '/reports/purchase-prices',
    'ppNav',
    'trendingUp',
    may('REPORT_PURCHASE_PRICES', 'reports'),
  ),
  item('itemLedger', '/item-ledger', 'itemLedger', 'history', may('PAGE_ITEM_LEDGER', 'itemLedger')),
  item(
    'accountStatement',
    '/account-statement',
    'accountStatementTitle',
    'receiptText',
    may('PAGE_ACCOUNT_STATEMENT', 'accountStatement'),
  ),
  item('accounting', '/accounting-ledger', 'accounting', 'calculator', may('PAGE_ACCOUNTING', 'accounting')),
  item('shareholders', '/shareholders', 'shareholdersTitle', 'bookOpen', admin('shareholders')),
  item(
    'shareholderDashboard',
    '/shareholder-dashboard',
    'shareholderDashboardTitle',
    'chartPie',
    admin('shareholders'),
  ),
  item(
    'fixedAssets',
    '/fixed-assets',
    'fixedAssetsTitle',
    'building2',
    context => admin('fixedAssets')(context) && context.can('PAGE_FIXED_ASSETS'),
  ),
];
