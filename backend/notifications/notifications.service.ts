import type { NotificationAlert, NotificationSummary } from '../../domain/records/notification.ts';
import { today } from '../core/clock.ts';
import { all, one, value } from '../core/db.ts';

const LISTED = 10;
const CRITICAL_DAYS = 7;
const WARNING_DAYS = 14;
const SOON_DAYS = 30;

interface Batch {
  name: string;
  quantity: number;
  unit: string;
  expiryDate: string;
  daysLeft: number;
}

const batches = `
  FROM batches b JOIN products p ON p.id = b.product_id
  WHERE b.quantity > 0 AND p.deleted_at IS NULL AND b.expiry_date <= date(:today, :within || ' days')`;

/** Goods whose own stock is counted; a recipe made on demand has none. */
const soldOut = `
  FROM products p
  WHERE p.quantity <= 0 AND p.track_stock AND NOT p.system AND p.deleted_at IS NULL
    AND (p.make_to_stock OR NOT EXISTS (SELECT 1 FROM recipe_lines r WHERE r.product_id = p.id))`;

export function notificationSummary(): NotificationSummary {
  const counts = one<{ expired: number; critical: number }>(
    `SELECT count(*) FILTER (WHERE b.expiry_date < :today) AS expired,
            count(*) FILTER (WHERE b.expiry_date >= :today) AS critical ${batches}`,
    { today: today(), within: CRITICAL_DAYS },
  )!;
  return {
    expiredBatchesCount: counts.expired,
    criticalBatchesCount: counts.critical,
    outOfStockCount: value<number>(`SELECT count(*) ${soldOut}`)!,
    recentAlerts: mostImportant(expiryAlerts(), soldOutAlerts()),
  };
}

/** Neither kind crowds the other out of the list. */
function mostImportant(expiry: NotificationAlert[], stock: NotificationAlert[]): NotificationAlert[] {
  const room = Math.max(LISTED / 2, LISTED - stock.length);
  const alerts = [...expiry.slice(0, room), ...stock].slice(0, LISTED);
  const order = ['red', 'yellow', 'blue'];
  return alerts.sort((a, b) => order.indexOf(a.color) - order.indexOf(b.color));
}

const soldOutAlerts = (): NotificationAlert[] =>
  all<{ name: string; unit: string }>(
    `SELECT p.name, p.base_unit AS unit ${soldOut} ORDER BY p.changed_seq DESC LIMIT ${LISTED}`,
  ).map(({ name, unit }) => ({
    type: 'OUT_OF_STOCK',
    title: name,
    subtitle: `0 ${unit} · out of stock`,
    color: 'red',
  }));

const expiryAlerts = (): NotificationAlert[] =>
  all<Batch>(
    `SELECT p.name, round(b.quantity, 3) AS quantity, p.base_unit AS unit, b.expiry_date AS expiryDate,
            CAST(julianday(b.expiry_date) - julianday(:today) AS INTEGER) AS daysLeft
     ${batches} ORDER BY b.expiry_date LIMIT ${LISTED}`,
    { today: today(), within: SOON_DAYS },
  ).map(({ name, quantity, unit, expiryDate, daysLeft }) => ({
    ...severity(daysLeft),
    title: name,
    subtitle: `${quantity} ${unit} · ${expiryPhrase(daysLeft)} (${expiryDate})`,
    actionPayload: JSON.stringify({ expiryDate }),
  }));

function severity(daysLeft: number): Pick<NotificationAlert, 'type' | 'color'> {
  if (daysLeft < 0) return { type: 'EXPIRED', color: 'red' };
  if (daysLeft <= CRITICAL_DAYS) return { type: 'CRITICAL', color: 'yellow' };
  if (daysLeft <= WARNING_DAYS) return { type: 'WARNING', color: 'yellow' };
  return { type: 'SOON', color: 'blue' };
}

function expiryPhrase(daysLeft: number): string {
  if (daysLeft === 0) return 'expires today';
  if (daysLeft === 1) return 'expires tomorrow';
  if (daysLeft === -1) return 'expired 1 day ago';
  return daysLeft < 0 ? `expired ${-daysLeft} days ago` : `${daysLeft} days left`;
}
