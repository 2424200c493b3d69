import { round6 } from '../../domain/money.ts';
import { takenFrom } from '../../domain/quantities.ts';
import type {
  ManufacturableProduct,
  ManufacturingOrder,
  ManufacturingOrderRequest,
} from '../../domain/records/manufacturing.ts';
import { ACCOUNTS } from '../books/accounts.ts';
import { type StockMove, post } from '../books/posting.ts';
import { keepsStock } from '../catalogue/product-records.ts';
import { ingredientsOf, isRecipe } from '../catalogue/recipes.ts';
import { now } from '../core/clock.ts';
import { all, insert, one, run, value } from '../core/db.ts';
import type { Actor } from '../core/http.ts';
import { invalid, refuse } from '../core/refusal.ts';
import { checkStock, ingredientNeeds, unitOf } from './needs.ts';

/** SQL for a product `p`: it is made in advance, from a recipe. */
const isManufactured = `(p.make_to_stock AND ${isRecipe} AND ${keepsStock} AND p.deleted_at IS NULL)`;

export const manufacturableProducts = (): ManufacturableProduct[] =>
  all<Omit<ManufacturableProduct, 'ingredients'>>(
    `SELECT id, name, base_unit AS baseUnit, coalesce(recipe_yield, 1) AS recipeYield
     FROM products p WHERE ${isManufactured} ORDER BY name, id`,
  ).map(product => ({
    ...product,
    ingredients: ingredientsOf(product.id).map(({ name, quantity, baseUnit, inStock, tracked }) => ({
      ingredientName: name,
      quantity: round6(quantity),
      ingredientStock: tracked ? inStock : null,
      ingredientBaseUnit: baseUnit,
    })),
  }));

const orders = `
  SELECT o.id, p.name AS productName, p.base_unit AS baseUnit, o.quantity AS quantityProduced,
         o.unit_cost AS unitCost, o.at AS productionDate, u.username
  FROM manufacturing_orders o JOIN products p ON p.id = o.product_id JOIN users u ON u.id = o.user_id`;

export const recentOrders = (): ManufacturingOrder[] => all(`${orders} ORDER BY o.id DESC LIMIT 100`);

/** Turns ingredients into stock of what is made of them. The goods are worth exactly what went into them. */
export function manufacture(
  actor: Actor,
  { productId, quantityProduced }: ManufacturingOrderRequest,
): ManufacturingOrder {
  const { product, packaging } = unitOf({ productId });
  if (!value(`SELECT 1 FROM products p WHERE id = :productId AND ${isManufactured}`, { productId })) {
    throw notManufactured(product.name);
  }
  const quantity = round6(quantityProduced);
  if (!quantity) throw invalid(['Enter a quantity above 0.', 'أدخل كمية أكبر من الصفر.']);
  const needs = ingredientNeeds(product, quantity);
  checkStock([{ product, packaging, kind: 'RECIPE', ...needs }]);

  const at = now();
  const id = insert(
    'INSERT INTO manufacturing_orders (product_id, quantity, at, user_id) VALUES (:productId, :quantity, :at, :user)',
    { productId, quantity, at, user: actor.id },
  );
  const made: StockMove = { product: productId, reason: 'MANUFACTURING_PRODUCTION', quantity, isMade: true };
  const used = needs.takes.map(({ product, quantity, portion }): StockMove => {
    const inStock = value<number>('SELECT quantity FROM products WHERE id = :product', { product })!;
    return { product, quantity: -takenFrom(inStock, quantity, portion), reason: 'MANUFACTURING_CONSUMPTION' };
  });
  const { stockValues } = post({
    actor,
    at,
    source: { type: 'MANUFACTURING', id },
    stock: [...used, made],
    lines: [{ account: ACCOUNTS.purchasesWithoutStock, value: -needs.untrackedCost }],
  });
  run('UPDATE manufacturing_orders SET unit_cost = :unitCost WHERE id = :id', {
    id,
    unitCost: round6(stockValues.get(made)! / quantity),
  });
  return one<ManufacturingOrder>(`${orders} WHERE o.id = :id`, { id })!;
}

const notManufactured = (productName: string) =>
  refuse(
    409,
    'CONFLICT',
    [
      '“{productName}” isn’t pre-produced to stock. Turn that on in its recipe first.',
      'المادة «{productName}» لا تُحضَّر مسبقاً للمخزون. فعّل ذلك في وصفتها أولاً.',
    ],
    { productName },
  );
