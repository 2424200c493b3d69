import type { ExpirySeverity } from '../expiry.ts';

export interface NotificationAlert {
  type: 'OUT_OF_STOCK' | ExpirySeverity;
  /** The product's name. */
  title: string;
  /** English in one fixed form, which the screens take apart: `3 kg · expires tomorrow (2026-12-25)`. */
  subtitle: string;
  color: 'red' | 'yellow' | 'blue';
  /** JSON text with the `expiryDate` of a batch. */
  actionPayload?: string;
}

/** The main computer's clock is more than a day behind the last entry, or behind this program's first year. */
export interface WrongClock {
  time: string;
  /** Null where no entry lies ahead of the clock. */
  lastEntryAt: string | null;
}

export interface NotificationSummary {
  wrongClock: WrongClock | null;
  expiredBatchesCount: number;
  criticalBatchesCount: number;
  outOfStockCount: number;
  recentAlerts: NotificationAlert[];
}
