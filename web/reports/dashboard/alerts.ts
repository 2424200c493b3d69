import { EXPIRY_DAYS } from '../../../domain/expiry.ts';
import { type TextValues } from '../../../domain/fill-text.ts';
import { LOW_STOCK } from '../../../domain/low-stock.ts';
import { type ExpiryAlert, type Product } from '../../../domain/records/product.ts';
import { type TextKey } from '../../core/i18n/core-texts.ts';
import { categoryLabel } from '../shared/category-label.ts';
import { type dashboardTexts } from './texts.ts';

type Key = TextKey<typeof dashboardTexts>;
type Translate = (key: Key, values?: TextValues) => string;

/** A product that needs attention, as both alert lists show it. */
export interface AlertRow {
  name: string;
  category: string;
  date?: string;
  level: 'over' | 'critical' | 'warning' | 'soon';
  levelText?: string;
  /** How full the bar is, in percent. */
  bar: number;
  text: string;
}

const expiryLevels: Partial<Record<string, readonly [AlertRow['level'], Key]>> = {
  EXPIRED: ['over', 'expirySeverityExpired'],
  CRITICAL: ['critical', 'expirySeverityCritical'],
  WARNING: ['warning', 'expirySeverityWarning'],
};

function expiryText(days: number, t: Translate): string {
  if (days < 0) return t('daysAgo', { n: -days });
  if (days === 0) return t('expiresToday');
  return days === 1 ? t('expiresTomorrow') : t('daysLeft', { n: days });
}

export function expiryRow(
  alert: ExpiryAlert,
  t: Translate,
  unitLabel: (unit: string, count?: number | string) => string,
): AlertRow {
  const { productName, categoryName, expiryDate, severity, daysUntilExpiry: days } = alert;
  const [level, levelKey] = expiryLevels[severity] ?? ['soon', 'expirySeveritySoon'];
  const elapsed = ((EXPIRY_DAYS.SOON - days) / EXPIRY_DAYS.SOON) * 100;
  return {
    name: productName,
    category: categoryLabel(categoryName, t('uncategorized')),
    date: expiryDate,
    level,
    levelText: t(levelKey),
    bar: Math.min(100, Math.max(8, elapsed)),
    text: `${expiryText(days, t)} · ${alert.quantity} ${unitLabel(alert.baseUnit, alert.quantity)}`,
  };
}

export function stockRow({ name, category, quantityInStock: left }: Product, t: Translate): AlertRow {
  return {
    name,
    category: categoryLabel(category?.name, t('uncategorized')),
    level: left === 0 ? 'over' : left <= 3 ? 'critical' : 'warning',
    bar: left === 0 ? 100 : Math.min(100, Math.max(0, (left / LOW_STOCK) * 100)),
    text: left === 0 ? t('outOfStock') : t('unitsLeft', { n: left }),
  };
}
