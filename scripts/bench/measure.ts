export interface Figure {
  what: string;
  value: number;
  unit: string;
  most?: number;
}

/** The median time of a run, in milliseconds. */
export async function time(runs: number, work: (run: number) => unknown): Promise<number> {
  const times: number[] = [];
  for (let run = 0; run < runs; run++) {
    const start = performance.now();
    await work(run);
    times.push(performance.now() - start);
  }
  return times.sort((a, b) => a - b)[Math.floor(runs / 2)]!;
}

export function print(figures: readonly Figure[]): boolean {
  for (const { what, value, unit, most } of figures) {
    const verdict =
      most === undefined ? '' : value <= most ? `  ok, at most ${most}` : `  TOO SLOW, at most ${most}`;
    console.log(`  ${what.padEnd(52)} ${value.toFixed(2).padStart(9)} ${unit}${verdict}`);
  }
  return figures.every(({ value, most }) => most === undefined || value <= most);
}
