import { round } from '../../domain/money.ts';
import type { CategoryProductRow, CategoryRevenueRow, TopProductRow } from '../../domain/records/report.ts';
import { type Viewing, onDay, spans } from '../books/viewing.ts';
import { all, one, value } from '../core/db.ts';

interface SalesCounts {
  sales: number;
  returns: number;
  cancelled: number;
}

/** Documents by their own day; a sale that was cancelled later is counted as cancelled only. */
export const salesCounts = (from: string, to: string): SalesCounts =>
  one(
    `SELECT count(*) FILTER (WHERE type = 'SALE' AND status = 'ACTIVE') AS sales,
            count(*) FILTER (WHERE type = 'RETURN' AND NOT reversal) AS returns,
            count(*) FILTER (WHERE status = 'CANCELLED') AS cancelled
     FROM sales WHERE day BETWEEN :from AND :to`,
    { from, to },
  )!;

/** In base units, less what came back, as in the lists of products and categories. */
export const itemsSoldOn = (day: string): number =>
  value<number>(
    `SELECT round(coalesce(sum(iif(type = 'SALE', 1, -1) * quantity * factor), 0), 3)
     FROM sales s JOIN sale_lines l ON l.sale_id = s.id WHERE day = :day`,
    { day },
  )!;

export interface DayRevenue {
  date: string;
  revenue: number;
  transactionCount: number;
}

/** Days on which something was sold or came back. */
export const revenueByDay = (from: string, to: string, { rates }: Viewing): DayRevenue[] =>
  all(
    `SELECT day AS date, round(-sum(amount * factor), 6) + 0 AS revenue,
            (SELECT count(*) FROM sales s WHERE s.day = d.day AND type = 'SALE' AND status = 'ACTIVE') AS transactionCount
     FROM ${spans} CROSS JOIN account_days d ON ${onDay}
     JOIN accounts a ON a.code = account AND section = 'revenue'
     WHERE NOT closing GROUP BY day HAVING revenue <> 0 OR transactionCount > 0 ORDER BY day`,
    { from, to, rates },
  );

/**
 * SQL: a sum of amounts, each day's at its own rate. Where one rate holds for all days it isn't looked up for each, which
 * takes longer than the adding up.
 */
const sumAtRates = ({ isEven }: Viewing, amount: string): string =>
  isEven ? `sum(${amount}) * (SELECT factor FROM ${spans})` : `sum((${amount}) * factor)`;

/** SQL: what was sold of each product `p`. */
const soldByProduct = (view: Viewing, columns: string, condition = 'true'): string => `
  WITH rates AS MATERIALIZED
    (SELECT day, factor FROM ${spans} CROSS JOIN (SELECT DISTINCT day FROM account_days) d ON ${onDay})
  SELECT p.id, ${columns}, sum(d.quantity) AS sold, ${sumAtRates(view, 'revenue')} AS earned
  FROM products p CROSS JOIN product_days d ON d.product_id = p.id AND d.day BETWEEN :from AND :to
  ${view.isEven ? '' : 'CROSS JOIN rates ON rates.day = d.day'}
  WHERE ${condition} GROUP BY p.id HAVING sold <> 0 OR earned <> 0`;

const TOP_PRODUCTS = 10;

/** The best products and all categories, from one reading. */
export function soldGoods(from: string, to: string, view: Viewing) {
  const rows = all<{ isProduct: number; id: number | null; name: string; sold: number; revenue: number }>(
    `WITH sold AS MATERIALIZED (${soldByProduct(view, 'category_id')})
     SELECT * FROM (SELECT 1 AS isProduct, id, (SELECT name FROM products p WHERE p.id = s.id) AS name,
                           round(sold, 3) AS sold, round(earned, 6) AS revenue
                    FROM sold s WHERE s.sold > 0 ORDER BY earned DESC, id LIMIT ${TOP_PRODUCTS})
     UNION ALL
     SELECT * FROM (SELECT 0, iif(c.system, NULL, c.id) AS category, iif(c.system, '', c.name),
                           round(sum(sold), 3), round(sum(earned), 6) AS revenue
                    FROM sold s JOIN categories c ON c.id = s.category_id
                    GROUP BY category ORDER BY revenue DESC, category)`,
    { from, to, rates: view.rates },
  );
  const [products, categories] = [1, 0].map(list => rows.filter(row => row.isProduct === list));
  return {
    itemsSold: round(
      categories!.reduce((sum, { sold }) => sum + sold, 0),
      3,
    ),
    topProducts: products!.map(({ name, sold, revenue }): TopProductRow => ({
      productName: name,
      quantitySold: sold,
      revenue,
    })),
    categoryBreakdown: categories!.map(({ id, name, sold, revenue }): CategoryRevenueRow => ({
      categoryId: id,
      categoryName: name,
      revenue,
      quantitySold: sold,
    })),
  };
}

/** The products of a category, or those without one. */
export const productsSold = (
  from: string,
  to: string,
  category: number | null,
  view: Viewing,
): CategoryProductRow[] =>
  all(
    `SELECT name AS productName, round(sold, 3) AS quantitySold, round(earned, 6) AS revenue,
            round(profit, 6) AS profit
     FROM (${soldByProduct(
       view,
       `name, ${sumAtRates(view, 'revenue - cost')} AS profit`,
       'category_id IN (SELECT id FROM categories WHERE iif(system, NULL, id) IS :category)',
     )})
     ORDER BY revenue DESC, id`,
    { from, to, rates: view.rates, category },
  );

interface Purchased {
  value: number;
  count: number;
}

/** Purchases as the books know them: what was paid at once and what was charged to accounts, less what went back. */
export const purchasedIn = (from: string, to: string, { rates }: Viewing): Purchased =>
  one(
    `SELECT round(coalesce(sum((credit + paid) * factor), 0), 6) AS value, count(DISTINCT bought) AS count
     FROM ${spans} JOIN
       (SELECT business_date AS day,
               (SELECT coalesce(sum(value), 0) FROM party_moves WHERE posting_id = p.id) AS credit,
               (SELECT coalesce(-sum(value), 0) FROM cash_moves WHERE posting_id = p.id AND drawer = 'PURCHASE') AS paid,
               (SELECT id FROM purchases WHERE id = source_id AND type = 'PURCHASE' AND status = 'RECEIVED') AS bought
        FROM postings p WHERE +business_date BETWEEN :from AND :to AND source_type IN ('PURCHASE', 'PURCHASE_RETURN')) d
       ON ${onDay}`,
    { from, to, rates },
  )!;
