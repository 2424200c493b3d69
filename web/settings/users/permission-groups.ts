import { PERMISSIONS, type PermissionKey } from '../../../domain/permissions.ts';
import { type Permission } from '../../../domain/records/user.ts';
import { type Language, type Text } from '../../core/i18n/texts.ts';
import { type IconName } from '../../core/ui/icon.ts';

interface PermissionGroup {
  label: Text;
  icon: IconName;
  keys: readonly PermissionKey[];
}

/** What may be granted, in the order in which it is shown. Whoever holds more than this keeps it. */
export const permissionGroups: readonly PermissionGroup[] = [
  {
    label: ['Dashboard', 'لوحة التحكم'],
    icon: 'layoutGrid',
    keys: [
      'PAGE_DASHBOARD',
      'DASHBOARD_SAFE_BALANCE',
      'DASHBOARD_TODAY_PERFORMANCE',
      'DASHBOARD_CASH_DRAWER',
    ],
  },
  {
    label: ['Selling', 'البيع'],
    icon: 'shoppingCart',
    keys: [
      'ADD_SALE',
      'PAGE_TABLE_ORDERS',
      'PAGE_TRANSACTIONS',
      'PAGE_QUOTATIONS',
      'PAGE_PRICE_LISTS',
      'PAGE_CLIENTS',
    ],
  },
  {
    label: ['Quick Sale', 'البيع السريع'],
    icon: 'zap',
    keys: ['PAGE_QUICK_SALE', 'QUICK_SALE_TODAY_TOTAL', 'EDIT_CARD_PRICE', 'EDIT_CARD_IMAGE'],
  },
  {
    label: ['Changing sales', 'تعديل الفواتير'],
    icon: 'pencil',
    keys: ['CANCEL_SALE', 'RETURN_SALE', 'EDIT_SALE'],
  },
  {
    label: ['Products & stock', 'المواد والمخزون'],
    icon: 'package',
    keys: [
      'PAGE_PRODUCTS',
      'PAGE_CATEGORIES',
      'PAGE_STOCK_RECONCILIATION',
      'PAGE_ITEM_LEDGER',
      'PAGE_MANUFACTURING',
      'PAGE_CONSIGNMENT',
    ],
  },
  { label: ['Purchasing', 'المشتريات'], icon: 'truck', keys: ['PAGE_PURCHASES', 'PAGE_SUPPLIERS'] },
  {
    label: ['Money & accounts', 'المال والحسابات'],
    icon: 'banknote',
    keys: [
      'SHOW_COSTS',
      'PAGE_PAYMENTS',
      'PAGE_EXPENSES',
      'PAGE_CASH_BOOK',
      'PAGE_SHIFTS',
      'PAGE_ACCOUNT_STATEMENT',
      'PAGE_ACCOUNTING',
      'PAGE_CURRENCY_EXCHANGE',
    ],
  },
  {
    label: ['Services', 'الخدمات'],
    icon: 'wrench',
    keys: ['PAGE_REPAIR', 'PAGE_SUBSCRIPTIONS', 'PAGE_WORKERS'],
  },
  {
    label: ['Reports & settings', 'التقارير والإعدادات'],
    icon: 'chartColumn',
    keys: ['PAGE_REPORTS', 'REPORT_PURCHASE_PRICES', 'PAGE_SETTINGS'],
  },
];

const PAGE_WORD = /^صفحة /;
/** The pages of people, whose names change their ending without that word before them. */
const PEOPLE = /^(المورد|العامل)ين$/;

export function permissionLabel({ key, arTranslation }: Permission, language: Language): string {
  const arabic = arTranslation?.replace(PAGE_WORD, '').replace(PEOPLE, '$1ون') || key;
  if (language === 'ar') return arabic;
  return PERMISSIONS.find(permission => permission.key === key)?.nameEn ?? arabic;
}
