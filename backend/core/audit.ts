import { now } from './clock.ts';
import { insert } from './db.ts';
import type { Actor } from './http.ts';

/** Keeps what a record looked like after a change, for its history. */
export const audit = (
  actor: Actor,
  entityType: string,
  entityId: number,
  action: string,
  snapshot: unknown,
): void => {
  insert(
    `INSERT INTO audit (entity_type, entity_id, action, username, at, snapshot)
     VALUES (:entityType, :entityId, :action, :username, :at, :snapshot)`,
    { entityType, entityId, action, username: actor.username, at: now(), snapshot: JSON.stringify(snapshot) },
  );
};
