import { createHash, randomBytes } from 'node:crypto';
import type { FastifyRequest } from 'fastify';
import { inForce } from '../../domain/permissions.ts';
import { daysAgo, now } from '../core/clock.ts';
import { all, insert, note, one, run } from '../core/db.ts';
import type { Actor } from '../core/http.ts';

const SESSION_DAYS = 30;

const hash = (token: string): string => createHash('sha256').update(token).digest('base64url');

/** The token that a request was sent with; empty when there is none. */
export const tokenOf = (request: FastifyRequest): string =>
  /^Bearer (.+)$/.exec(request.headers.authorization ?? '')?.[1] ?? '';

export function startSession(userId: number): string {
  run('DELETE FROM sessions WHERE used_at < :limit', { limit: daysAgo(SESSION_DAYS) });
  const token = randomBytes(32).toString('base64url');
  insert(
    'INSERT INTO sessions (token_hash, user_id, created_at, used_at) VALUES (:hash, :userId, :now, :now)',
    { hash: hash(token), userId, now: now() },
  );
  return token;
}

/** The user behind a token, with the rights of this moment. A session lives 30 days from its last use. */
export function actorOfToken(token: string): Actor | null {
  if (!token) return null;
  const tokenHash = hash(token);
  const session = one<{ id: number; username: string; role: string; usedAt: string; signedInAt: string }>(
    `SELECT u.id, username, role, used_at AS usedAt, s.created_at AS signedInAt
     FROM sessions s JOIN users u ON u.id = s.user_id WHERE token_hash = :tokenHash`,
    { tokenHash },
  );
  if (!session || session.usedAt < daysAgo(SESSION_DAYS)) return null;
  if (session.usedAt < daysAgo(1)) {
    note('UPDATE sessions SET used_at = :now WHERE token_hash = :tokenHash', { now: now(), tokenHash });
  }
  const { id, username, role, signedInAt } = session;
  return { id, username, role, signedInAt, rights: new Set(inForce(rightsOf(id))) };
}

export const rightsOf = (userId: number): string[] =>
  all<{ right: string }>('SELECT right FROM user_rights WHERE user_id = :userId ORDER BY right', {
    userId,
  }).map(row => row.right);

export const endSession = (token: string): void => {
  run('DELETE FROM sessions WHERE token_hash = :tokenHash', { tokenHash: hash(token) });
};

/** Signs a user out everywhere, except with the token that `keep` names. */
export const endSessions = (userId: number, keep = ''): void => {
  run('DELETE FROM sessions WHERE user_id = :userId AND token_hash <> :kept', { userId, kept: hash(keep) });
};
