import { one } from '../core/db.ts';
import { invalid } from '../core/refusal.ts';
import type { LineKind } from '../stock/needs.ts';

/** Who earns by a line, and how many percent. The rate is kept, so that a new one doesn't change what was earned. */
export interface Commission {
  workerId: number | null;
  workerRate: number | null;
}

/** Workers have a rate for goods and one for their services. */
export function commissionOf(
  id: number | null | undefined,
  kind: LineKind,
  acceptsRemoved: boolean,
): Commission {
  if (!id) return { workerId: null, workerRate: null };
  const worker = one<{ service: number; goods: number; active: number }>(
    'SELECT service_rate AS service, goods_rate AS goods, active FROM workers WHERE id = :id',
    { id },
  );
  if (!worker && acceptsRemoved) return { workerId: null, workerRate: null };
  if (!worker || !(worker.active || acceptsRemoved)) {
    throw invalid(['This worker isn’t available any more.', 'هذا العامل لم يعد متاحاً.']);
  }
  const areGoods = kind === 'GOODS' || kind === 'RECIPE';
  return { workerId: id, workerRate: areGoods ? worker.goods : worker.service };
}
