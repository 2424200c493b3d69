import { type GymMember } from '../../../../domain/records/subscription.ts';
import { EXPIRES_WITHIN } from '../../../../domain/subscriptions.ts';

/** What a message to the member is about. */
export function chatAbout({ current }: GymMember) {
  if (!current) return 'gymWaHello';
  if (current.amountDue > 0) return 'gymWaDebt';
  if (current.status === 'EXPIRED' || current.status === 'GRACE') return 'gymWaExpired';
  return current.daysLeft <= EXPIRES_WITHIN ? 'gymWaExpiring' : 'gymWaHello';
}
