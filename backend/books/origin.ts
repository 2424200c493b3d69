/** What became of goods that a purchase brought, among everything else on the shelf. */
import { round6, sumOf } from '../../domain/money.ts';
import { all, one, value } from '../core/db.ts';

interface Change {
  /** Of the shop's own units. */
  units: number;
  isRevalued: number;
  isPurchased: number;
}

/** SQL: the line of the purchase itself, for one of a return as well. */
const ownLine = 'coalesce(p.original_line_id, p.id)';

const lineOf = (purchaseLine: number): number =>
  value(`SELECT ${ownLine} FROM purchase_lines p WHERE id = :purchaseLine`, { purchaseLine })!;

const arrivalOf = (line: number) =>
  one<{ id: number; costBefore: number | null }>(
    'SELECT id, cost_before AS costBefore FROM stock_moves WHERE purchase_line_id = :line ORDER BY id LIMIT 1',
    { line },
  )!;

/** What moved the product since, by what it belongs to: goods that were sold and came back never left. */
const changesSince = (product: number, arrival: number, line: number): Change[] =>
  all(
    `SELECT round(sum(m.quantity - m.consigned), 6) AS units, max(m.reason = 'COST_REVALUATION') AS isRevalued,
            p.id IS NOT NULL AS isPurchased
     FROM stock_moves m LEFT JOIN sale_lines s ON s.id = m.sale_line_id
     LEFT JOIN purchase_lines p ON p.id = m.purchase_line_id
     WHERE m.product_id = :product AND m.id > :arrival AND ${ownLine} IS NOT :line
     GROUP BY coalesce(s.original_line_id, s.id), ${ownLine}, iif(s.id OR p.id, NULL, coalesce(m.reference_id, m.id))
     ORDER BY min(m.id)`,
    { product, arrival, line },
  );

/**
 * How much of a purchase line's goods is still on the shelf (`share`), and how much of the shelf that is (`weight`; of an
 * empty one, what it was last). Whatever left took its part of everything that was there, as it did of the value.
 */
export function remainderOf(
  purchaseLine: number,
  product: number,
  onShelf: number,
): { share: number; weight: number } {
  const line = lineOf(purchaseLine);
  const changes = changesSince(product, arrivalOf(line).id, line);
  const bought = value<number>(
    `SELECT sum(m.quantity) FROM purchase_lines p JOIN stock_moves m ON m.purchase_line_id = p.id
     WHERE p.id = :line OR p.original_line_id = :line`,
    { line },
  )!;
  let there = round6(onShelf - sumOf(changes, change => change.units));
  let left = Math.min(bought, Math.max(there, 0));
  let weight = there > 0 ? left / there : 0;
  for (const { units, isRevalued, isPurchased } of changes) {
    const before = there;
    there = round6(there + units);
    if (units < 0 && !isPurchased) left = there > 0 ? (left * there) / before : 0;
    if (isRevalued) left = 0;
    if (there > 0) weight = Math.min(1, left / there);
  }
  return { share: bought > 0 ? left / bought : 0, weight };
}

/** SQL: whether any goods of a purchase line `p` stayed. */
const hasStayed = `
  p.original_line_id IS NULL
  AND p.quantity > (SELECT coalesce(sum(quantity), 0) FROM purchase_lines WHERE original_line_id = p.id)`;

/**
 * The cost price of a product once a purchase of it is undone: what it was before, if nothing else has changed the shelf
 * since. On an empty shelf it is what goods cost that came later and stayed, or else what it was before, too. Undefined
 * where the goods that are left decide, or some of the purchase stays.
 */
export function costWithout(purchaseLine: number, product: number, isEmpty: boolean): number | undefined {
  const line = lineOf(purchaseLine);
  if (value(`SELECT 1 FROM purchase_lines p WHERE id = :line AND ${hasStayed}`, { line })) return undefined;
  let arrival = arrivalOf(line);
  const isAsBefore = changesSince(product, arrival.id, line).every(
    change => !change.units && !change.isRevalued,
  );
  if (isAsBefore && !undoneAround(product, arrival.id)) return arrival.costBefore ?? undefined;
  if (!isEmpty) return undefined;
  // Another purchase that is undone by now may have been there when these goods came.
  for (let earlier; (earlier = undoneAround(product, arrival.id));) arrival = earlier;
  const later = value<number>(
    `SELECT unit_cost FROM stock_moves m LEFT JOIN purchase_lines p ON p.id = m.purchase_line_id
     WHERE m.product_id = :product AND m.id > :arrival
       AND (reason IN ('OPENING_STOCK', 'COST_REVALUATION', 'MANUFACTURING_PRODUCTION')
            OR (m.quantity > 0 AND ${hasStayed}))
     ORDER BY m.id DESC LIMIT 1`,
    { product, arrival: arrival.id },
  );
  return later ?? arrival.costBefore ?? undefined;
}

function undoneAround(product: number, arrival: number) {
  const line = value<number>(
    `SELECT ${ownLine} AS line FROM stock_moves m JOIN purchase_lines p ON p.id = m.purchase_line_id
     WHERE m.product_id = :product
     GROUP BY line HAVING min(m.id) < :arrival AND max(m.id) > :arrival AND abs(sum(m.quantity)) < 1e-6
     ORDER BY min(m.id) LIMIT 1`,
    { product, arrival },
  );
  return line && arrivalOf(line);
}

/**
 * What goods that come back are worth less than they left at (or more, below 0), now that purchases are undone that had a
 * part in that cost: what the shelf couldn't give back of those went out with everything that left meanwhile. The goods are
 * known by their sale line, or by the move that took them.
 */
export function costOfUndone(
  product: number,
  { saleLine = null, reference = null }: { saleLine?: number | null; reference?: number | null },
  units: number,
): number {
  const undone = all<{ stray: number; out: number; own: number; line: number | null }>(
    `WITH undone AS (
       SELECT min(m.id) AS first, max(m.id) AS last, sum(m.book_value) AS stray
       FROM stock_moves m JOIN purchase_lines p ON p.id = m.purchase_line_id
       WHERE m.product_id = :product GROUP BY ${ownLine}
       HAVING abs(sum(m.quantity)) < 1e-6 AND abs(sum(m.book_value)) > 1e-6
     ), out AS (
       SELECT u.last, u.stray, coalesce(s.original_line_id, s.id) AS line,
              iif(s.id, NULL, coalesce(m.reference_id, m.id)) AS move, -sum(m.quantity - m.consigned) AS units
       FROM undone u JOIN stock_moves m ON m.product_id = :product AND m.id > u.first AND m.id < u.last
       LEFT JOIN sale_lines s ON s.id = m.sale_line_id
       WHERE m.purchase_line_id IS NULL
       GROUP BY u.last, 3, 4 HAVING units > 0
     )
     SELECT stray, sum(units) AS out, sum(units) FILTER (WHERE isOwn) AS own, max(line) FILTER (WHERE isOwn) AS line
     FROM (SELECT *, line = (SELECT coalesce(original_line_id, id) FROM sale_lines WHERE id = :saleLine)
                     OR move = :reference AS isOwn FROM out)
     GROUP BY last HAVING own > 0`,
    { product, saleLine, reference },
  );
  return sumOf(undone, ({ stray, out, own, line }) => {
    // More of the same may have left after that.
    const taken = line
      ? value<number>(
          'SELECT -sum(quantity - consigned) FROM stock_moves WHERE product_id = :product AND sale_line_id = :line',
          { product, line },
        )!
      : 0;
    return round6((stray * own * units) / (out * Math.max(taken, units)));
  });
}
