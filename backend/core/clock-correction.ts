import { connection, isOpen } from './db.ts';
import { readSettings, saveSettings } from './settings.ts';

/** What the owner said it is, while the computer's clock had lost the date. */
interface Correction {
  /** From then on the clock is right itself, in ms. */
  until: number;
  /** How far it is behind until then, in ms. */
  by: number;
}

const NONE: Correction = { until: 0, by: 0 };
let known: { connection: object; correction: Correction } | undefined;

export function corrected(time: Date): Date {
  const { until, by } = correction();
  return time.getTime() < until ? new Date(time.getTime() + by) : time;
}

function correction(): Correction {
  const current = connection();
  if (!known || known.connection !== current) {
    if (!isOpen()) return NONE;
    // Known before it is read, as reading may want to know the time.
    known = { connection: current, correction: NONE };
    known.correction = readSettings('clock', NONE);
  }
  return known.correction;
}

/** `right` is the time now. */
export function correctClock(right: Date, wrong: Date): void {
  saveSettings('clock', { until: right.getTime(), by: right.getTime() - wrong.getTime() });
  known = undefined;
}
