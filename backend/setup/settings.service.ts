import { USUAL_ROLL } from '../../domain/papers.ts';
import type {
  CashBookSettings,
  KitchenSettings,
  QuickSaleSettings,
  ReceiptSettings,
  RoundingSettings,
} from '../../domain/records/settings.ts';
import { lastClosedYear } from '../books/days.ts';
import { run } from '../core/db.ts';
import { readSettings, saveSettings } from '../core/settings.ts';

/** A settings record of the shop: members that a change leaves out keep their value. */
const settingsRecord = <Settings extends object>(key: string, defaults: Settings) => ({
  read: (): Settings => readSettings(key, defaults),
  change: (changes: Partial<Settings>): Settings => {
    const settings = { ...readSettings(key, defaults), ...changes };
    saveSettings(key, settings);
    return settings;
  },
});

const quickSale = settingsRecord<QuickSaleSettings>('quickSale', { enabled: true, isChosen: false });
export const quickSaleSettings = {
  read: quickSale.read,
  change: ({ enabled }: Pick<QuickSaleSettings, 'enabled'>): QuickSaleSettings =>
    quickSale.change({ enabled, isChosen: true }),
};
export const kitchenSettings = settingsRecord<KitchenSettings>('kitchen', { enabled: true });
export const roundingSettings = settingsRecord<RoundingSettings>('rounding', {
  capUsd: 0,
  capSyp: 0,
  caps: {},
});

const receipt = settingsRecord<ReceiptSettings>('receipt', { widthMm: USUAL_ROLL.widthMm, logo: null });
export const receiptSettings = {
  read: receipt.read,
  change: ({ logo, ...changes }: Partial<ReceiptSettings>): ReceiptSettings =>
    receipt.change(logo === undefined ? changes : { ...changes, logo: logo || null }),
};

const cashBook = settingsRecord<CashBookSettings>('cashBook', { businessDayStartHour: 0, openHour: null });
export const cashBookSettings = {
  read: cashBook.read,
  change: (changes: CashBookSettings): CashBookSettings => {
    const settings = cashBook.change(changes);
    recountBusinessDates(settings);
    return settings;
  },
};

/**
 * Past postings move to the day that the new hours put them on; the same rule as `businessDate`. None enters or leaves a
 * closed year: its result was shared out.
 */
function recountBusinessDates({ businessDayStartHour: close, openHour: open }: CashBookSettings): void {
  const lateUntil = open !== null && open > close ? close : 0;
  run(
    `UPDATE postings SET business_date = day FROM (
       SELECT id AS posting, iif(NOT date_only AND CAST(substr(at, 12, 2) AS INTEGER) < :lateUntil,
                                 date(at, '-1 day'), date(at)) AS day FROM postings)
     WHERE id = posting AND business_date <> day
       AND min(business_date, day) > :closed || '~'`,
    { lateUntil, closed: lastClosedYear() },
  );
}
