import { type PeriodName } from '../../core/ui/period.ts';

export const withdrawalPeriods: readonly PeriodName[] = [
  'today',
  'yesterday',
  'thisWeek',
  'thisMonth',
  'lastMonth',
  'thisYear',
  'lastYear',
  'allDates',
];
