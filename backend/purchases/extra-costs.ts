import { extraCostsHaveNothingToSpreadOver } from '../../domain/landed-cost.ts';
import { type ShopCurrencies, roundIn, sumOf } from '../../domain/money.ts';
import type { DocumentCurrency } from '../../domain/pricing.ts';
import type { PurchaseExtraCost, PurchaseExtraCostRequest } from '../../domain/records/purchase.ts';
import { all } from '../core/db.ts';
import type { Actor } from '../core/http.ts';
import { toBase } from '../core/rates.ts';
import { invalid } from '../core/refusal.ts';
import { recordExpense, rewriteExpense, undoExpense } from '../expenses/expenses.service.ts';
import type { PurchasedLine } from './lines.ts';

/** Shipping, customs and the like: paid from the cash box, as expenses that belong to the purchase. */
interface ExtraCosts {
  costs: readonly PurchaseExtraCostRequest[];
  /** Their sum in the base currency. */
  base: number;
}

export function extraCostsOf(
  shop: ShopCurrencies,
  requested: readonly PurchaseExtraCostRequest[] | null | undefined,
  { code, rate }: DocumentCurrency,
): ExtraCosts {
  const costs = (requested ?? []).map(cost => ({ ...cost, amount: roundIn(shop, cost.amount, code) }));
  return { costs, base: sumOf(costs, ({ amount }) => toBase(shop, amount, code, rate)) };
}

export function refuseUnspreadable(
  { base }: ExtraCosts,
  lines: readonly PurchasedLine[],
  { subtotal, discount }: { subtotal: number; discount: number },
): void {
  const goods = sumOf(
    lines.filter(line => line.productId),
    line => line.total,
  );
  if (!extraCostsHaveNothingToSpreadOver(base, goods, subtotal - discount)) return;
  throw invalid([
    'Extra costs need goods with a cost to be spread over.',
    'التكاليف الإضافية تحتاج مواد لها تكلفة لتوزَّع عليها.',
  ]);
}

export interface Costed extends DocumentCurrency {
  purchase: number;
  at: string;
}

export const storedCosts = (purchase: number): PurchaseExtraCost[] =>
  all(
    `SELECT id, notes AS label, amount FROM expenses WHERE purchase_id = :purchase AND status = 'ACTIVE' ORDER BY id`,
    { purchase },
  );

/** Books the extra costs as they are now: those that were there before are changed, or undone when they are gone. */
export function bookExtraCosts(
  actor: Actor,
  { purchase, at, code, rate }: Costed,
  { costs }: ExtraCosts,
  isMoved = false,
): void {
  const before = storedCosts(purchase);
  for (const { id } of before) if (!costs.some(cost => cost.id === id)) undoExpense(actor, id);
  for (const { id, label, amount } of costs) {
    const notes = label.trim();
    const expense = {
      category: 'PurchaseCost',
      amount,
      notes,
      currencyMode: code,
      currencyRate: rate,
      expenseDate: at,
    };
    const stored = before.find(cost => cost.id === id);
    if (!stored) recordExpense(actor, expense, { purchase }, rate);
    else if (isMoved || stored.amount !== amount || stored.label !== notes)
      rewriteExpense(actor, stored.id, expense, rate);
  }
}
