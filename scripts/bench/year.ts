import { daysAgo, today } from '../../backend/core/clock.ts';
import { reportSummary } from '../../backend/reports/summary.ts';
import { type Figure, time } from './measure.ts';

const lastDays = (days: number, displayCurrency?: string) =>
  reportSummary({ startDate: daysAgo(days - 1).slice(0, 10), endDate: today(), displayCurrency });

export const yearsFigures = () => lastDays(365);

export async function measureReports(): Promise<Figure[]> {
  return [
    { what: 'The report of a month', value: await time(9, () => lastDays(30)), unit: 'ms', most: 100 },
    { what: '… of a year', value: await time(5, yearsFigures), unit: 'ms', most: 500 },
    {
      what: '… in another currency',
      value: await time(5, () => lastDays(365, 'USD')),
      unit: 'ms',
      most: 500,
    },
  ];
}
