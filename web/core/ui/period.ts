import { isoDate } from '../../../domain/business-day.ts';
import { shopToday } from '../shop/shop-day.ts';

/** Both ends belong to it, as 2026-12-28; an empty end is open. */
export interface Days {
  from: string;
  to: string;
}

/** A name stays one until its days are asked for: pages stay open past midnight. */
export type Period = PeriodName | Days;

/** For what needs both ends: an open one reaches as far as the books do. */
export function closedPeriod(period: Period): Days {
  const { from, to } = daysOf(period);
  return { from: from || '1900-01-01', to: to || isoDate(new Date()) };
}

export const periodNames = [
  'today',
  'yesterday',
  'thisWeek',
  'thisMonth',
  'lastMonth',
  'last7Days',
  'last30Days',
  'thisYear',
  'lastYear',
  'allTime',
  'allDates',
] as const;

export type PeriodName = (typeof periodNames)[number];

/**
 * Seen from the day that is being sold in. After midnight, what carries only a date counts on the next one already: a period
 * that this day belongs to, too, has it at once, any other leaves it to the period that follows.
 */
export function daysOf(period: Period, now = new Date()): Days {
  if (typeof period !== 'string') return period;
  const days = seenOn(shopToday(now), period);
  const next = seenOn(isoDate(now), period);
  return next.from === days.from ? next : days;
}

/** Weeks begin on Monday. */
function seenOn(today: string, name: PeriodName): Days {
  const [year, month, day] = [
    Number(today.slice(0, 4)),
    Number(today.slice(5, 7)) - 1,
    Number(today.slice(8)),
  ];
  const on = (...date: [year: number, month: number, day: number]) => isoDate(new Date(...date));
  const since = (from: string): Days => ({ from, to: today });
  switch (name) {
    case 'today':
      return since(today);
    case 'yesterday':
      return { from: on(year, month, day - 1), to: on(year, month, day - 1) };
    case 'thisWeek':
      return since(on(year, month, day - ((new Date(year, month, day).getDay() + 6) % 7)));
    case 'thisMonth':
      return since(on(year, month, 1));
    case 'lastMonth':
      return { from: on(year, month - 1, 1), to: on(year, month, 0) };
    case 'last7Days':
      return since(on(year, month, day - 6));
    case 'last30Days':
      return since(on(year, month, day - 29));
    case 'thisYear':
      return since(on(year, 0, 1));
    case 'lastYear':
      return { from: on(year - 1, 0, 1), to: on(year - 1, 11, 31) };
    case 'allTime':
      return since('2000-01-01');
    case 'allDates':
      return { from: '', to: '' };
  }
}
