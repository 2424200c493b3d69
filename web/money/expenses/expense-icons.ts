/** What the shop can mark its own categories with; the first one stands for none. */
export const expenseIconPalette = [
  '🏷️',
  '⛽',
  '🍽️',
  '📦',
  '🛢️',
  '🔩',
  '🧴',
  '🧹',
  '📱',
  '🚿',
  '🔥',
  '🧾',
] as const;

export const BUILT_IN_ICONS: ReadonlyMap<string, string> = new Map(
  Object.entries({
    Rent: '🏠',
    Salaries: '👥',
    Transportation: '🚚',
    Marketing: '📣',
    Taxes: '🧾',
    Hospitality: '☕',
    Utilities: '💡',
    Maintenance: '🔧',
    Other: '📦',
    Personal: '👤',
    PersonalLoan: '💳',
    PersonalDebit: '📝',
    FamilySupport: '👨‍👩‍👧‍👦',
    PersonalMedical: '🏥',
    OwnerWithdrawal: '💼',
    PurchaseCost: '🚚',
    WorkerPay: '💈',
    FixedAsset: '🔧',
  }),
);

export const UNKNOWN_ICON = '💸';
