import { addDays, daysBetween } from '../../domain/days.ts';
import type { Subscription } from '../../domain/records/subscription.ts';
import { isWithdrawn } from '../../domain/subscriptions.ts';
import { run } from '../core/db.ts';

type Period = Pick<Subscription, 'startDate' | 'endDate'>;

/**
 * Whatever waits behind a subscription begins on the day that is `free` now if it was to follow at once, and never before
 * that day. Each keeps its length.
 */
export function letFollow(subscriptions: readonly Subscription[], before: Period, free: string): void {
  const waiting = subscriptions.filter(one => !isWithdrawn(one) && one.startDate > before.startDate);
  let { endDate } = before;
  for (const next of waiting.toReversed()) {
    const isNext = next.startDate === addDays(endDate, 1);
    ({ endDate } = next);
    free = addDays(begin(next, isNext || next.startDate < free ? free : next.startDate), 1);
  }
}

/** Where the member has its days already, a subscription that comes to him begins behind those. */
export function findRoom(id: number, subscriptions: readonly Subscription[]): void {
  const own = subscriptions.find(one => one.id === id)!;
  let { startDate, endDate } = own;
  for (const other of subscriptions.toReversed()) {
    if (other === own || isWithdrawn(other) || other.startDate > endDate || other.endDate < startDate)
      continue;
    startDate = addDays(other.endDate, 1);
    endDate = addDays(startDate, own.totalDays - 1);
  }
  begin(own, startDate);
}

/** Answers its last day. */
function begin({ id, startDate, endDate }: Subscription, start: string): string {
  const end = addDays(endDate, daysBetween(startDate, start));
  run('UPDATE subscriptions SET start_date = :start, end_date = :end WHERE id = :id', { id, start, end });
  return end;
}
