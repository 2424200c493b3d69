import type { SubscriptionEvent, SubscriptionEventType } from '../../domain/records/subscription.ts';
import { now } from '../core/clock.ts';
import { all, run } from '../core/db.ts';
import type { Actor } from '../core/http.ts';

/** What was done to a member's subscriptions, and by whom. */
export function logEvent(actor: Actor, client: number, type: SubscriptionEventType, details = ''): void {
  run(
    `INSERT INTO subscription_events (client_id, type, details, at, user_id)
     VALUES (:client, :type, :details, :now, :user)`,
    { client, type, details, now: now(), user: actor.id },
  );
}

export const eventsOf = (client: number): SubscriptionEvent[] =>
  all(
    `SELECT at AS createdAt, type, details, username FROM subscription_events e JOIN users u ON u.id = e.user_id
     WHERE client_id = :client ORDER BY e.id DESC LIMIT 100`,
    { client },
  );
