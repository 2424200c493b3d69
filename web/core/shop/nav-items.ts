import {
  LucideArrowLeftRight,
  LucideBanknote,
  LucideBanknoteArrowDown,
  LucideBookOpen,
  LucideBox,
  LucideBuilding2,
  LucideCalculator,
  LucideCalendarClock,
  LucideChartColumn,
  LucideChartPie,
  LucideClipboardCheck,
  LucideClock,
  LucideCreditCard,
  LucideDumbbell,
  LucideFactory,
  LucideFileText,
  LucideHandCoins,
  LucideHandshake,
  LucideHistory,
  LucideHouse,
  LucideIdCard,
  LucideLayoutGrid,
  LucidePackage,
  LucideReceipt,
  LucideReceiptText,
  LucideScanLine,
  LucideScissors,
  LucideShoppingBag,
  LucideShoppingCart,
  LucideSprayCan,
  LucideTags,
  LucideTicket,
  LucideTrendingUp,
  LucideTruck,
  LucideUserCheck,
  LucideUsers,
  LucideWrench,
  type LucideIcon,
} from '@lucide/angular';
import { type PermissionKey } from '../../../domain/permissions.ts';
import { type FeatureKey } from '../config/features.ts';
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
  icon: LucideIcon;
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
  icon: LucideIcon,
  visible: Rule,
  more: Partial<NavItem> = {},
): NavItem => ({ id, route, labelKey, icon, visible, ...more });

/** Every screen that navigation can offer. */
export const NAV_ITEMS: readonly NavItem[] = [
  item('dashboard', '/dashboard', 'dashboard', LucideHouse, may('PAGE_DASHBOARD'), { badge: 'news' }),
  item('tableOrders', '/table-orders', undefined, LucideLayoutGrid, context => context.showTableOrders),
  item('transactions', '/transactions', 'navSales', LucideReceipt, may('PAGE_TRANSACTIONS')),
  item('clients', '/clients', 'clients', LucideUsers, may('PAGE_CLIENTS')),
  item('quotations', '/quotations', 'quotations', LucideFileText, may('PAGE_QUOTATIONS', 'quotation')),
  item('repair', '/repair-tickets', 'repairNavLabel', LucideWrench, may('PAGE_REPAIR', 'deviceRepair')),
  item('workers', '/workers', 'wkNav', LucideIdCard, may('PAGE_WORKERS', 'commissions')),
  item('appointments', '/appointments', 'apNav', LucideCalendarClock, ({ feature }) =>
    feature('appointments'),
  ),
  item('priceLists', '/price-lists', 'priceLists', LucideTags, may('PAGE_PRICE_LISTS')),
  item(
    'consignment',
    '/consignment',
    'consignmentTitle',
    LucideHandshake,
    may('PAGE_CONSIGNMENT', 'consignment'),
  ),

  item('gymHome', '/gym', 'gymNavHome', LucideDumbbell, may('PAGE_SUBSCRIPTIONS', 'subscriptions'), {
    exact: true,
  }),
  item(
    'gymCheckIn',
    '/gym/check-in',
    'gymNavCheckIn',
    LucideScanLine,
    may('PAGE_SUBSCRIPTIONS', 'subscriptions'),
  ),
  item(
    'gymMembers',
    '/gym/members',
    'gymNavMembers',
    LucideUserCheck,
    may('PAGE_SUBSCRIPTIONS', 'subscriptions'),
  ),
  item('gymPlans', '/gym/plans', 'gymNavPlans', LucideTicket, may('PAGE_SUBSCRIPTIONS', 'subscriptions')),

  item('products', '/products', 'products', LucidePackage, may('PAGE_PRODUCTS')),
  item('services', '/services', 'navServices', LucideScissors, may('PAGE_PRODUCTS')),
  item('salonGoods', '/salon-products', 'navSalonGoods', LucideSprayCan, may('PAGE_PRODUCTS')),
  item('saleItems', '/sale-items', 'navSaleItems', LucideShoppingBag, may('PAGE_PRODUCTS')),
  item('categories', '/categories', 'categories', LucideBox, may('PAGE_CATEGORIES')),
  item('purchases', '/purchases', 'purchases', LucideShoppingCart, may('PAGE_PURCHASES', 'suppliers'), {
    badge: 'purchaseDraft',
  }),
  item('suppliers', '/suppliers', 'suppliers', LucideTruck, may('PAGE_SUPPLIERS', 'suppliers')),
  item(
    'stocktake',
    '/stock-reconciliation',
    'stockReconciliation',
    LucideClipboardCheck,
    may('PAGE_STOCK_RECONCILIATION', 'batchStocktake'),
  ),
  item(
    'manufacturing',
    '/manufacturing',
    'manufacturingTitle',
    LucideFactory,
    may('PAGE_MANUFACTURING', 'manufacturing'),
  ),

  item('shifts', '/shifts', 'shifts', LucideClock, may('PAGE_SHIFTS', 'shifts')),
  item('payments', '/payments', 'payments', LucideCreditCard, may('PAGE_PAYMENTS')),
  item('expenses', '/expenses', 'expenses', LucideBanknoteArrowDown, may('PAGE_EXPENSES')),
  item('cashBook', '/cash-book', 'cashBookTitle', LucideBanknote, may('PAGE_CASH_BOOK')),
  item(
    'withdrawals',
    '/withdrawals',
    'withdrawalsTitle',
    LucideHandCoins,
    ({ isAdmin, can }) => isAdmin && can('PAGE_EXPENSES'),
  ),
  item(
    'currencyExchange',
    '/currency-exchanges',
    'currencyExchangeHistoryTitle',
    LucideArrowLeftRight,
    may('PAGE_CURRENCY_EXCHANGE', 'currencyExchange'),
  ),

  item('reports', '/reports', 'reports', LucideChartColumn, may('PAGE_REPORTS', 'reports'), { exact: true }),
  item(
    'purchasePrices',
    '/reports/purchase-prices',
    'ppNav',
    LucideTrendingUp,
    may('REPORT_PURCHASE_PRICES', 'reports'),
  ),
  item('itemLedger', '/item-ledger', 'itemLedger', LucideHistory, may('PAGE_ITEM_LEDGER', 'itemLedger')),
  item(
    'accountStatement',
    '/account-statement',
    'accountStatementTitle',
    LucideReceiptText,
    may('PAGE_ACCOUNT_STATEMENT', 'accountStatement'),
  ),
  item(
    'accounting',
    '/accounting-ledger',
    'accounting',
    LucideCalculator,
    may('PAGE_ACCOUNTING', 'accounting'),
  ),
  item('shareholders', '/shareholders', 'shareholdersTitle', LucideBookOpen, admin('shareholders')),
  item(
    'shareholderDashboard',
    '/shareholder-dashboard',
    'shareholderDashboardTitle',
    LucideChartPie,
    admin('shareholders'),
  ),
  item(
    'fixedAssets',
    '/fixed-assets',
    'fixedAssetsTitle',
    LucideBuilding2,
    context => admin('fixedAssets')(context) && context.can('PAGE_FIXED_ASSETS'),
  ),
];
