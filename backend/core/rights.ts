import type { PermissionKey } from '../../domain/permissions.ts';

type Rights = readonly PermissionKey[];

export const SELL = ['ADD_SALE', 'PAGE_QUICK_SALE', 'PAGE_TABLE_ORDERS'] as const satisfies Rights;

/** Who works with what clients owe the shop. */
export const DEBT: Rights = ['PAGE_CLIENTS', 'PAGE_TRANSACTIONS', 'PAGE_PAYMENTS', 'PAGE_SUBSCRIPTIONS'];

/** Who works with what the shop owes its suppliers. */
export const OWE: Rights = ['PAGE_SUPPLIERS', 'PAGE_PURCHASES'];

/** Whose screens name clients with what they owe. */
export const SERVE: Rights = [...SELL, ...DEBT, 'EDIT_SALE', 'PAGE_ACCOUNT_STATEMENT', 'PAGE_QUOTATIONS'];

/** Whose screens offer products. */
export const GOODS: Rights = [
  ...SELL,
  'EDIT_SALE',
  'PAGE_CATEGORIES',
  'PAGE_CONSIGNMENT',
  'PAGE_ITEM_LEDGER',
  'PAGE_MANUFACTURING',
  'PAGE_PRICE_LISTS',
  'PAGE_PRODUCTS',
  'PAGE_PURCHASES',
  'PAGE_QUOTATIONS',
  'PAGE_STOCK_RECONCILIATION',
  'PAGE_TRANSACTIONS',
];

/** Who finds figures of his on the dashboard. */
export const DASHBOARD: Rights = [
  'PAGE_DASHBOARD',
  'DASHBOARD_TODAY_PERFORMANCE',
  'DASHBOARD_CASH_DRAWER',
  'DASHBOARD_SAFE_BALANCE',
];
