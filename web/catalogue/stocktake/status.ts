import { type StocktakeStatus } from '../../../domain/records/stocktake.ts';

/** What each state is called, and its badge. */
export const statusLooks: Readonly<
  Record<StocktakeStatus, readonly ['statusOpen' | 'statusApproved' | 'statusCancelled', string]>
> = {
  OPEN: ['statusOpen', 'info'],
  APPROVED: ['statusApproved', 'success'],
  CANCELLED: ['statusCancelled', 'danger'],
};
