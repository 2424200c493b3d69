/**
 * Every right, with its English and Arabic name. A right's id is its place in this table and is stored with users:
 * add new rights at the end only.
 */
const names = {
  PAGE_DASHBOARD: ['Dashboard', 'صفحة لوحة التحكم'],
  DASHBOARD_SAFE_BALANCE: ['Safe balance on the dashboard', 'رصيد الصندوق في لوحة التحكم'],
  DASHBOARD_TODAY_PERFORMANCE: ["Today's performance on the dashboard", 'أداء اليوم في لوحة التحكم'],
  DASHBOARD_CASH_DRAWER: ['Cash drawer on the dashboard', 'صندوق اليوم في لوحة التحكم'],
  ADD_SALE: ['Make sales', 'إضافة عملية بيع'],
  PAGE_TABLE_ORDERS: ['Table orders', 'صفحة طلبات الطاولات'],
  PAGE_TRANSACTIONS: ['Sales history', 'صفحة سجل المبيعات'],
  PAGE_QUOTATIONS: ['Quotations', 'صفحة عروض الأسعار'],
  PAGE_PRICE_LISTS: ['Price lists', 'صفحة قوائم الأسعار'],
  PAGE_CLIENTS: ['Clients', 'صفحة الزبائن'],
  PAGE_QUICK_SALE: ['Quick sale', 'صفحة البيع السريع'],
  QUICK_SALE_TODAY_TOTAL: ["Today's total in quick sale", 'إجمالي اليوم في البيع السريع'],
  EDIT_CARD_PRICE: ['Change card prices', 'تعديل أسعار البطاقات'],
  EDIT_CARD_IMAGE: ['Change card pictures', 'تعديل صور البطاقات'],
  CANCEL_SALE: ['Cancel sales', 'إلغاء فاتورة بيع'],
  RETURN_SALE: ['Return sales', 'إرجاع فاتورة بيع'],
  EDIT_SALE: ['Edit sales', 'تعديل فاتورة بيع'],
  PAGE_PRODUCTS: ['Products', 'صفحة المواد'],
  PAGE_CATEGORIES: ['Categories', 'صفحة الأصناف'],
  PAGE_STOCK_RECONCILIATION: ['Stocktake', 'صفحة الجرد'],
  PAGE_ITEM_LEDGER: ['Item ledger', 'صفحة حركة المادة'],
  PAGE_MANUFACTURING: ['Manufacturing', 'صفحة التصنيع'],
  PAGE_CONSIGNMENT: ['Consignment', 'صفحة بضاعة الأمانة'],
  PAGE_PURCHASES: ['Purchases', 'صفحة المشتريات'],
  PAGE_SUPPLIERS: ['Suppliers', 'صفحة الموردين'],
  SHOW_COSTS: ['See costs and profit', 'إظهار التكاليف والأرباح'],
  PAGE_PAYMENTS: ['Payments', 'صفحة الدفعات'],
  PAGE_EXPENSES: ['Expenses', 'صفحة المصاريف'],
  PAGE_CASH_BOOK: ['Cash book', 'صفحة دفتر الصندوق'],
  PAGE_SHIFTS: ['Shifts', 'صفحة الورديات'],
  PAGE_ACCOUNT_STATEMENT: ['Account statement', 'صفحة كشف الحساب'],
  PAGE_ACCOUNTING: ['Accounting', 'صفحة المحاسبة'],
  PAGE_CURRENCY_EXCHANGE: ['Currency exchange', 'صفحة تصريف العملات'],
  PAGE_REPAIR: ['Repairs', 'صفحة الصيانة'],
  PAGE_SUBSCRIPTIONS: ['Gym subscriptions', 'صفحة الاشتراكات'],
  PAGE_WORKERS: ['Workers', 'صفحة العاملين'],
  PAGE_REPORTS: ['Reports', 'صفحة التقارير'],
  REPORT_PURCHASE_PRICES: ['Purchase-price report', 'تقرير أسعار الشراء'],
  PAGE_SETTINGS: ['Settings', 'صفحة الإعدادات'],
  PAGE_FIXED_ASSETS: ['Fixed assets', 'صفحة الأصول الثابتة'],
} as const satisfies Record<string, readonly [en: string, ar: string]>;

export type PermissionKey = keyof typeof names;

export interface PermissionInfo {
  id: number;
  key: PermissionKey;
  nameEn: string;
  nameAr: string;
}

export const PERMISSIONS: readonly PermissionInfo[] = Object.entries(names).map(
  ([key, [nameEn, nameAr]], index) => ({ id: index + 1, key: key as PermissionKey, nameEn, nameAr }),
);

export const isPermissionKey = (key: unknown): key is PermissionKey =>
  typeof key === 'string' && Object.hasOwn(names, key);

/** Their pages show little but costs and profit, and so open only to who may see these. */
export const NEED_COSTS: readonly PermissionKey[] = ['PAGE_ACCOUNTING', 'REPORT_PURCHASE_PRICES'];

/** What a user may really do with the rights that were granted. */
export const inForce = <Right extends string>(rights: readonly Right[]): Right[] =>
  rights.includes('SHOW_COSTS' as Right)
    ? [...rights]
    : rights.filter(right => !NEED_COSTS.some(key => key === right));
