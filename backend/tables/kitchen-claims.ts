import { clock } from '../core/clock.ts';
import { refuse } from '../core/refusal.ts';
import { refuseUnlessOpen } from './orders.service.ts';

/** A printer that gives no answer, or a waiter who was called away, doesn't keep the others from sending. */
const CLAIMED_FOR = 60_000;

/** Who is printing an order's ticket. The kitchen knows of its lines only once it is out. */
const claims = new Map<number, { key: string; until: number }>();

/** Whoever has the key may claim the order again, which gives them time anew. */
export function claimOrder(order: number, key: string): void {
  refuseUnlessOpen(order);
  const now = clock().getTime();
  const claim = claims.get(order);
  if (claim && claim.key !== key && claim.until > now) {
    throw refuse(409, 'CONFLICT', [
      'A colleague is sending this order to the kitchen right now.',
      'زميل لك يرسل هذا الطلب إلى المطبخ الآن.',
    ]);
  }
  claims.set(order, { key, until: now + CLAIMED_FOR });
}

export function releaseOrder(order: number, key: string): void {
  if (claims.get(order)?.key === key) claims.delete(order);
}
