import { toDate } from '../../../domain/business-day.ts';
import { type Shift } from '../../../domain/records/shift.ts';

/** "2h 5m", up to now while the shift is open. */
export function shiftDuration({ openedAt, closedAt }: Pick<Shift, 'openedAt' | 'closedAt'>): string {
  if (!openedAt) return '—';
  const span = (closedAt ? toDate(closedAt).getTime() : Date.now()) - toDate(openedAt).getTime();
  const [hours, minutes] = [Math.floor(span / 3_600_000), Math.floor((span % 3_600_000) / 60_000)];
  return hours >= 1 ? `${hours}h ${minutes}m` : `${minutes}m`;
}
