import { type Delivery, type DeliveryLine, filledLines } from './delivery.ts';

const SMALLEST_QUANTITY = 0.001;

/** The fields of a line that keep it from being recorded. */
interface LineProblems {
  name: boolean;
  quantity: boolean;
  cost: boolean;
}

export function problemsOf({ isFree, name, quantity, cost }: DeliveryLine): LineProblems {
  return {
    name: isFree && !name.trim(),
    quantity: !isFree && !((quantity ?? 0) >= SMALLEST_QUANTITY),
    cost: !cost || (isFree ? cost.price <= 0 : cost.price < 0),
  };
}

const hasProblem = (line: DeliveryLine): boolean => Object.values(problemsOf(line)).some(Boolean);

/** Lines that wait for a product don't count. */
export function isComplete(delivery: Delivery): boolean {
  const lines = filledLines(delivery);
  return lines.length > 0 && !lines.some(hasProblem);
}
