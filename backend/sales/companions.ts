type Companion = (sale: number, change: () => void) => void;

const companions = new Set<Companion>();

/** For what hangs on a sale and has to see it before and after it is edited or cancelled. */
export const accompanySales = (companion: Companion): unknown => companions.add(companion);

export function changeAccompanied(sale: number, change: () => void): void {
  const all = [...companions].reduce<() => void>((inner, companion) => () => companion(sale, inner), change);
  all();
}
