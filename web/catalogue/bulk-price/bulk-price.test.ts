import { describe, expect, it } from 'vitest';
import { type BulkPriceSkip } from '../../../domain/records/bulk-price.ts';
import { buildAdjustments, inputPlan, priceGroups } from './bulk-price-input-plan.ts';
import { groupSkips, sampleRows } from './preview.ts';
import { type Rule, buildRequest, echoOf } from './rule.ts';

const words = {
  newPrice: 'New price',
  cost: 'cost',
  currentPrice: 'current price',
  perUnit: 'per unit',
  codeOf: (key: string) => (key === 'BASE' ? 'SYP' : key),
  isolate: (text: string) => text,
};

function rule(more: Partial<Rule>): Rule {
  const { basis = 'COST', mode = 'PERCENTAGE', keys = ['BASE'] } = more;
  const plan = inputPlan(basis, mode, keys);
  return { categoryId: 7, productIds: [], basis, mode, plan, keys, amount: null, values: {}, ...more };
}

const TWO = ['BASE', 'USD'];
const values = { BASE: 5, USD: 0 };

describe('a rule', () => {
  it.each<[Partial<Rule>, object | null, string]>([
    [{ amount: 0 }, { amount: 0 }, 'New price = cost + 0%'],
    [{ keys: TWO, amount: -5 }, { amount: -5 }, 'New price = cost - 5%'],
    [{ mode: 'FIXED', keys: ['USD'], amount: 0.5 }, { amount: 0.5 }, 'New price = cost + 0.5 USD'],
    [
      { basis: 'CURRENT_PRICE', keys: TWO, amount: 10 },
      { adjustments: { BASE: 10, USD: 10 } },
      'New price = current price + 10%',
    ],
    [{ basis: 'CURRENT_PRICE', keys: TWO, amount: 0 }, null, 'New price = current price …'],
    [
      { basis: 'CURRENT_PRICE', mode: 'FIXED', keys: TWO, values },
      { adjustments: { BASE: 5 } },
      'New price = current price SYP + 5',
    ],
    [
      { mode: 'SET_TO', keys: TWO, values },
      { adjustments: { BASE: 5, USD: 0 } },
      'New price = 5 SYP · 0 USD per unit',
    ],
    [{ mode: 'SET_TO' }, null, 'New price = …'],
    [{ keys: [], amount: 5 }, null, 'New price = cost + 5%'],
    [{ categoryId: null, amount: 5 }, null, 'New price = cost + 5%'],
  ])('%o asks for %o', (more, amounts, echo) => {
    const { basis, mode } = rule(more);
    const request = { categoryId: 7, productIds: null, basis, mode, isPercentage: mode === 'PERCENTAGE' };
    expect(buildRequest(rule(more))).toEqual(amounts && { ...request, ...amounts });
    expect(echoOf(rule(more), words)).toBe(echo);
  });

  it('adds no fixed amount to costs in two currencies', () => {
    expect(buildRequest(rule({ mode: 'FIXED', keys: TWO, amount: 5, values }))).toBeNull();
  });

  it('is for the selected products, whatever category was chosen', () => {
    expect(buildRequest(rule({ productIds: [3, 1], amount: 5 }))).toMatchObject({
      categoryId: null,
      productIds: [3, 1],
    });
  });

  it('sends the groups in one order, so that the same rule is the same request', () => {
    const groups = priceGroups(['USD', 'EUR', 'BASE', 'USD']);
    expect(groups.map(({ key, products }) => `${key} ${products}`)).toEqual(['BASE 1', 'EUR 1', 'USD 2']);
    const keys = groups.map(({ key }) => key);
    const plan = inputPlan('CURRENT_PRICE', 'PERCENTAGE', keys);
    expect(Object.keys(buildAdjustments(plan, keys, 10, {}))).toEqual(keys);
  });
});

describe('a preview', () => {
  it('shows first prices first', () => {
    const rows = [5, null, 6, 7, null].map((oldPrice, at) => ({
      productName: String(at),
      packagingName: '',
      costUsed: null,
      newPrice: 1,
      currency: null,
      oldPrice,
    }));
    const preview = { priceRowsToUpdate: 5, productsAffected: 5, unchanged: 0, rows, skipped: [] };
    expect(sampleRows(preview).map(({ productName }) => productName)).toEqual(['1', '4', '0']);
  });

  it('names a few products for each reason, and each currency without an amount', () => {
    const skip = (skipReason: string, productName: string, currency = 'SYP') =>
      ({ skipReason, productName, currency }) as BulkPriceSkip;
    const skipped = ['a', 'b', 'b', 'c', 'd'].map(name => skip('COST_IS_ZERO', name));
    skipped.push(skip('NO_ADJUSTMENT_SUPPLIED', 'e', 'USD'), skip('NO_ADJUSTMENT_SUPPLIED', 'f', 'EUR'));
    skipped.push(skip('NEWER_REASON', 'g'));
    expect(groupSkips(skipped)).toEqual([
      { reason: 'bulkSkipCostIsZero', currency: 'SYP', count: 5, names: ['a', 'b', 'c'] },
      { reason: 'bulkSkipNoAdjustment', currency: 'USD', count: 1, names: ['e'] },
      { reason: 'bulkSkipNoAdjustment', currency: 'EUR', count: 1, names: ['f'] },
      { reason: 'bulkSkipUnknown', currency: 'SYP', count: 1, names: ['g'] },
    ]);
  });
});
