import { type ShopCurrencies, round6, roundIn } from '../../domain/money.ts';

/** Divides an amount in proportion to others; the last one takes what rounding leaves. */
export function sharesOf(whole: number, parts: readonly number[]): number[] {
  const sum = parts.reduce((total, part) => total + part, 0);
  let rest = whole;
  return parts.map((part, index) => {
    const isLast = index === parts.length - 1;
    const share = isLast ? rest : sum > 0 ? round6((part * whole) / sum) : 0;
    rest = round6(rest - share);
    return share;
  });
}

/** Spreads what a document charged over its lines. */
export function shareCharge(
  lines: readonly { total: number; charged: number }[],
  { total }: { total: number },
): void {
  const shares = sharesOf(
    total,
    lines.map(line => line.total),
  );
  lines.forEach((line, index) => (line.charged = shares[index]!));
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
