/** What the help can point at: the values of `data-help` on the screens' own buttons, cards and panels. */
export const HELP_ANCHORS = [
  'add-category',
  'add-client',
  'add-price-list',
  'add-product',
  'add-supplier',
  'add-user',
  'bulk-prices',
  'database-section',
  'devices',
  'exchange-rate',
  'import-excel',
  'new-expense',
  'new-purchase',
  'product-actions',
  'purchase-actions',
  'purchase-form',
  'quick-actions',
  'quick-sale-setting',
  'receipt-settings',
  'sale-form',
  'scan-add',
  'shift',
  'store-info',
  'tx-actions',
] as const;

export type HelpAnchor = (typeof HELP_ANCHORS)[number];
