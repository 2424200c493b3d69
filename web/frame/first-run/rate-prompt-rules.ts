import { type SharedRate } from '../../../domain/records/currency.ts';

export type RatePromptKind = 'FIRST_TIME' | 'SERVER_MISSING' | 'DAILY' | 'NONE';

export interface RatePromptInput {
  /** This device holds a rate. */
  rateEverSet: boolean;
  /** Null while the backend hasn't answered. */
  serverSource: SharedRate['source'] | null;
  serverRate: number | null;
  rateSetToday: boolean;
  snoozed: boolean;
}

/** Whether an administrator is asked for the exchange rate, and why. */
export function decideRatePrompt(input: RatePromptInput): RatePromptKind {
  const { rateEverSet, serverSource, serverRate, rateSetToday, snoozed } = input;
  if (!rateEverSet) return 'FIRST_TIME';
  const hasServerRate = serverSource !== 'NONE' && Number.isFinite(serverRate) && serverRate! > 1;
  if (serverSource && !hasServerRate) return 'SERVER_MISSING';
  return rateSetToday || snoozed ? 'NONE' : 'DAILY';
}

/** More than three times the last rate, or less than a third of it. */
export function isImplausibleRate(rate: number | null, last: number): boolean {
  if (!rate || !last) return false;
  return rate / last > 3 || last / rate > 3;
}
