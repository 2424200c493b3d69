import { type ShopCurrencies, round6, roundIn } from '../../domain/money.ts';

export const sumOf = <Item>(items: readonly Item[], amount: (item: Item) => number): number =>
  round6(items.reduce((sum, item) => sum + amount(item), 0));

/** Spreads what a document charged over its lines; the last one takes what rounding leaves. */
export function shareCharge(
  lines: readonly { total: number; charged: number }[],
  { subtotal, total }: { subtotal: number; total: number },
): void {
  let rest = total;
  lines.forEach((line, index) => {
    const isLast = index === lines.length - 1;
    line.charged = isLast ? rest : subtotal > 0 ? round6((line.total * total) / subtotal) : 0;
    rest = round6(rest - line.charged);
  });
}

/**
 * The own currency's side of a part of a document. Parts that follow each other (`before` is what went ahead) add up
 * to exactly the whole, whatever they were rounded to.
 */
export function nativePart(
  shop: ShopCurrencies,
  { total, totalNative, currency }: { total: number; totalNative: number; currency: string },
  part: number,
  before = 0,
): number {
  if (!total) return 0;
  const native = (amount: number) => roundIn(shop, (amount * totalNative) / total, currency);
  return round6(native(before + part) - native(before));
}
