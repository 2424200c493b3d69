import { round6, sumOf } from '../../domain/money.ts';
import { type Refusal, invalid, refuse } from '../core/refusal.ts';

/** A line with what is left of it after earlier returns. */
export interface LeftLine {
  id: number;
  quantity: number;
  productName: string | null;
  customName: string | null;
}

/** How much of a line goes back. */
export interface Portion<Line> {
  line: Line;
  quantity: number;
}

const TOLERANCE = 1e-6;

/** What a return asks for, by line. */
export function portionsOf<Line extends LeftLine>(
  lines: readonly Line[],
  asked: readonly { line: number; quantity: number }[],
): Portion<Line>[] {
  if (!asked.length) throw invalid(['Choose what comes back.', 'اختر المواد المرتجعة.']);
  return [...Map.groupBy(asked, item => item.line)].map(([id, same]) => {
    const line = lines.find(line => line.id === id);
    if (!line) {
      throw invalid(['One of the items isn’t part of this document.', 'إحدى المواد ليست من هذه الفاتورة.']);
    }
    const quantity = sumOf(same, item => item.quantity);
    if (quantity > line.quantity + TOLERANCE) throw tooMuch(line);
    return { line, quantity: Math.min(quantity, line.quantity) };
  });
}

export const allOf = <Line extends LeftLine>(lines: readonly Line[]): Portion<Line>[] =>
  lines.filter(line => line.quantity > 0).map(line => ({ line, quantity: line.quantity }));

/** A portion's part of an amount of its line; the last portion takes exactly the rest. */
export const partOf = ({ line, quantity }: Portion<{ quantity: number }>, amount: number): number =>
  quantity === line.quantity ? amount : round6((amount * quantity) / line.quantity);

const tooMuch = ({ productName, customName, quantity }: LeftLine): Refusal =>
  refuse(
    409,
    'CONFLICT',
    [
      'Only {quantity} of “{productName}” can still be returned.',
      'الكمية التي يمكن إرجاعها من «{productName}» هي {quantity} فقط.',
    ],
    { productName: customName ?? productName, quantity },
  );
