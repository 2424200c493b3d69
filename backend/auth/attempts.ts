import { clock } from '../core/clock.ts';
import { refuse } from '../core/refusal.ts';

const FREE_FAILURES = 5;
const LONGEST_BLOCK_MINUTES = 15;

const failures = new Map<string, { count: number; blockedUntil: number }>();

const keyOf = (username: string, address: string): string => `${username.trim().toLowerCase()}|${address}`;

/** Refuses while too many wrong passwords came for a name from an address. */
export function checkAttempts(username: string, address: string): void {
  const wait = (failures.get(keyOf(username, address))?.blockedUntil ?? 0) - clock().getTime();
  if (wait <= 0) return;
  throw refuse(
    429,
    'TOO_MANY_ATTEMPTS',
    [
      'Too many wrong passwords. Try again in {minutes} min.',
      'محاولات خاطئة كثيرة. حاول بعد {minutes} دقيقة.',
    ],
    { minutes: Math.ceil(wait / 60_000) },
  );
}

export function countFailure(username: string, address: string): void {
  const key = keyOf(username, address);
  const count = (failures.get(key)?.count ?? 0) + 1;
  const minutes = count < FREE_FAILURES ? 0 : Math.min(2 ** (count - FREE_FAILURES), LONGEST_BLOCK_MINUTES);
  if (failures.size > 10_000) failures.clear();
  failures.set(key, { count, blockedUntil: clock().getTime() + minutes * 60_000 });
}

export const forgetFailures = (username: string, address: string): void => {
  failures.delete(keyOf(username, address));
};
