const SHORTEST = 2;

/** The length of each bar in percent, as long as the largest value allows. What is below 0 has the shortest. */
export function barLengths(values: readonly number[]): number[] {
  const most = Math.max(1, ...values);
  return values.map(value => Math.max(SHORTEST, (value / most) * 100));
}

export interface DonutSlice {
  label: string;
  value: number;
  /** A CSS colour. */
  color: string;
}

interface DonutArc {
  color: string;
  label: string;
  /** To one decimal. */
  percentage: number;
  dashArray: string;
  dashOffset: number;
}

const ROUND = 2 * Math.PI * 60;

/** Clockwise from the top. Only what is above 0 has an arc; there are none where all of it comes to nothing. */
export function donutArcs(slices: readonly DonutSlice[]): DonutArc[] {
  const total = slices.reduce((sum, { value }) => sum + (value || 0), 0);
  if (total <= 0) return [];
  let start = 0;
  return slices
    .filter(({ value }) => value > 0)
    .map(({ color, label, value }) => {
      const length = (value / total) * ROUND;
      const arc = {
        color,
        label,
        percentage: Math.round((value / total) * 1000) / 10,
        dashArray: `${length} ${ROUND - length}`,
        dashOffset: -start,
      };
      start += length;
      return arc;
    });
}
