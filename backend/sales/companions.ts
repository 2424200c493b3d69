import type { Sale, SaleRequest } from '../../domain/records/sale.ts';

type Companion = (sale: number, change: () => void) => void;

const companions = new Set<Companion>();

/** For what hangs on a sale and has to see it before and after it is edited, cancelled or taken back. */
export const accompanySales = (companion: Companion): unknown => companions.add(companion);

export function changeAccompanied<Answer>(sale: number, change: () => Answer): Answer {
  let answer: Answer;
  const answered = () => void (answer = change());
  const all = [...companions].reduce<() => void>(
    (inner, companion) => () => companion(sale, inner),
    answered,
  );
  all();
  return answer!;
}

type Billing = (appointment: number, request: SaleRequest, sell: () => Sale) => Sale;

let billing: Billing = (_appointment, _request, sell) => sell();

/** For appointments: a sale that pays for one is refused once another has, and closes it. */
export const billAppointments = (bill: Billing): unknown => (billing = bill);

export const sellAccompanied = (request: SaleRequest, sell: () => Sale): Sale =>
  request.appointmentId ? billing(request.appointmentId, request, sell) : sell();
