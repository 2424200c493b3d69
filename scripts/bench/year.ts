import { today } from '../../backend/core/clock.ts';
import { longRead } from '../../backend/core/long-read.ts';
import { resultOf } from '../../backend/reports/result.ts';

export const yearsFigures = longRead(import.meta.url, function yearsFigures() {
  const end = today();
  return resultOf(`${Number(end.slice(0, 4)) - 1}${end.slice(4)}`, end);
});
