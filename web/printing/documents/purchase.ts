import { type DocumentMoney } from '../../../domain/documents/formats.ts';
import { isPaidInFull } from '../../../domain/documents/settlement.ts';
import { type Stationery, textsIn } from '../../../domain/documents/stationery.ts';
import { type TotalRow, debtRows, deductionRows, returnRows } from '../../../domain/documents/totals.ts';
import { type Purchase } from '../../../domain/records/purchase.ts';
import { printTexts } from './texts.ts';

export const subtotalOf = ({ items = [] }: Purchase): number =>
  items.reduce((sum, { totalCost }) => sum + (totalCost || 0), 0);

/** Everything from the sum of the lines down to what is still owed. `paid` is in the purchase's currency. */
export function purchaseTotalRows(
  purchase: Purchase,
  paid: number,
  money: DocumentMoney,
  stationery: Stationery,
): TotalRow[] {
  const { discountAmount = 0, roundingAmount = 0 } = purchase;
  const baseAmount = purchase.baseAmount ?? subtotalOf(purchase) - discountAmount + roundingAmount;
  const totalled = { ...purchase, baseAmount };
  const total = money.base(baseAmount);
  if (purchase.type === 'RETURN') return returnRows(totalled, total, money, stationery);
  return [
    ...deductionRows(purchase, money, stationery),
    [textsIn(printTexts, stationery)('grandTotal'), total, 'grand'],
    ...(isPaidInFull(purchase) ? [] : debtRows(totalled, money.toOwn(baseAmount), paid, money, stationery)),
  ];
}
