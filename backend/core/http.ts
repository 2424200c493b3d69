import type { FastifyReply, FastifyRequest } from 'fastify';
import type { PermissionKey } from '../../domain/permissions.ts';
import { daysAgo, now } from './clock.ts';
import { insert, one, run, transaction } from './db.ts';
import { refuse } from './refusal.ts';

/** The user on whose behalf something happens. */
export interface Actor {
  id: number;
  username: string;
  role: string;
  rights: ReadonlySet<string>;
}

declare module 'fastify' {
  interface FastifyRequest {
    actor: Actor | null;
  }
  interface FastifyContextConfig {
    /** Any one of these suffices; administrators always pass; without it every signed-in user may call. */
    rights?: readonly (PermissionKey | 'ADMIN')[];
    /** Needs no sign-in. */
    open?: boolean;
  }
}

export const can = (actor: Actor, ...rights: readonly (PermissionKey | 'ADMIN')[]): boolean =>
  actor.role === 'ADMIN' || rights.some(right => actor.rights.has(right));

/** Who sent a request; only routes that are `open` can be called by nobody. */
export function actorOf(request: FastifyRequest): Actor {
  if (!request.actor) throw new Error(`${request.url} is open and has no actor`);
  return request.actor;
}

/**
 * Runs the work of a changing request as one transaction. `work` is synchronous, so nothing comes between its steps.
 * A request that repeats an `Idempotency-Key` gets the first answer again and changes nothing.
 */
export function write<Answer>(request: FastifyRequest, work: (actor: Actor) => Answer): Answer {
  const actor = actorOf(request);
  const key = request.headers['idempotency-key'];
  if (typeof key !== 'string' || !key) return transaction(() => work(actor));
  const path = `${request.method} ${request.routeOptions.url}`;
  return transaction(() => {
    const earlier = one<{ path: string; answer: string }>(
      'SELECT path, answer FROM requests WHERE key = :key',
      { key },
    );
    if (earlier) return earlierAnswer(earlier, path) as Answer;
    const answer = work(actor);
    insert('INSERT INTO requests (key, path, answer, at) VALUES (:key, :path, :answer, :at)', {
      key,
      path,
      answer: JSON.stringify(answer ?? null),
      at: now(),
    });
    return answer;
  });
}

/** A till that was offline repeats its requests within days. */
export const forgetOldRequests = (): void => {
  run('DELETE FROM requests WHERE at < :limit', { limit: daysAgo(60) });
};

function earlierAnswer(earlier: { path: string; answer: string }, path: string): unknown {
  if (earlier.path === path) return JSON.parse(earlier.answer);
  throw refuse(409, 'CONFLICT', ['This request key was used before.', 'سبق استخدام معرّف هذا الطلب.']);
}

export const languageOf = (request: FastifyRequest): 'en' | 'ar' =>
  request.headers['accept-language']?.trim().toLowerCase().startsWith('en') ? 'en' : 'ar';

/** Answers a file that the browser saves under the given name. */
export const sendFile = (reply: FastifyReply, name: string, type: string, bytes: Buffer): FastifyReply =>
  reply
    .header('Content-Disposition', `attachment; filename*=UTF-8''${encodeURIComponent(name)}`)
    .type(type)
    .send(bytes);
