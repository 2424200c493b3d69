/**
 * When something that a device keeps is over: with the shop whose goods and people it names, only when somebody deletes that
 * shop's data (a backup may bring back older ones: it says in words what they don't know), with the session, with the
 * browser's window, or never.
 */
type End = 'shop' | 'deletion' | 'session' | 'window' | 'never';

/**
 * All that a device keeps in the browser. `localStore` takes no other name, and copies what it stores to the disk. Which
 * server a terminal belongs to stands in a file of its host.
 */
const keptOnDevice = {
  // What somebody would have to enter anew
  sarvo_attempts: 'shop',
  sarvo_parked_carts_v1: 'deletion',
  sarvo_purchase_draft_v1: 'deletion',
  sarvo_stocktake_counts: 'shop',
  sarvo_paid_visits: 'shop',
  /** The backend decides about each of them, also about those of a former shop. */
  sarvo_pending_sales: 'never',

  // Who works here, and for which shop
  auth_token: 'session',
  current_user: 'session',
  sarvo_shop: 'never',
  sarvo_restored: 'never',
  sarvo_restored_notice: 'never',
  sarvo_business_hours: 'shop',
  sarvoDeviceId: 'never',
  sarvoMobileConfig: 'never',
  supervisor_pin_hash: 'never',
  supervisor_pin_failures: 'never',
  pin_default_initialized: 'never',
  pin_default_notice: 'never',

  // Money
  currency_main: 'never',
  currency_extra: 'never',
  currency_mode: 'never',
  currency_rate: 'never',
  currency_rate_date: 'shop',
  currency_rate_reminder_snooze_until: 'shop',
  'sarvo.priceEntryCurrency': 'never',

  // Printers and other devices
  sarvo_invoice_settings: 'never',
  sarvo_invoice_settings_migrated: 'never',
  sarvo_kitchen_printer_settings: 'never',
  sarvo_label_print_settings: 'never',
  sarvo_scale_connection_settings: 'never',
  sarvo_scale_settings: 'never',
  sarvoBtPrinter: 'never',
  'sarvo.cameraScan.keepScanning': 'never',

  // How the screens look
  language: 'never',
  sarvo_theme: 'never',
  sidebarCollapsed: 'never',
  'tables.view': 'never',
  'sarvo.quickPick.amountCards': 'never',
  'sarvo.quickPick.cardsPerRow': 'never',
  'sarvo.quickPick.packagingCards': 'never',
  'sarvo.productModal.showPriceLists': 'never',
  'sarvo.scanAdd.lastCategoryId': 'shop',
  'sarvo.scanAdd.lastUnit': 'never',
  'sarvo.whatsNewSeenVersion': 'never',
  sv_help_autostart: 'never',
  sv_help_hint: 'never',
  sv_help_open: 'never',
  sv_help_chat: 'window',

  /** How new the rest is, beside its copy on the disk. */
  sarvo_written: 'never',
} satisfies Record<string, End>;

/** Lists of sales that couldn't be read are put aside under the moment. */
export type KeptName = keyof typeof keptOnDevice | `sarvo_pending_sales_damaged_${number}`;

export const namesEndingWith = (end: End): KeptName[] =>
  Object.entries(keptOnDevice).flatMap(([name, ends]) => (ends === end ? [name as KeptName] : []));
