import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { untilRestarted } from './until-restarted.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const starting = (schemaReady: boolean) =>
  Response.json({ status: 'STARTING', schemaReady }, { status: 503 });
const unanswered = () => Promise.reject(new TypeError('Failed to fetch'));

test.each([
  ['is ready', true, async () => Response.json({}), 1500],
  ['has its tables', true, async () => starting(true), 1500],
  ['answers for three seconds', true, async () => starting(false), 4500],
  ['never answers', true, unanswered, 90_500],
  ['is ready, and sends the screens itself', false, async () => Response.json({}), 5000],
])('the screens start again when the server %s', async (_what, hasHost, probe, after) => {
  const began = Date.now();
  const restarted = untilRestarted(probe, hasHost).then(() => Date.now() - began);
  await vi.advanceTimersByTimeAsync(100_000);
  expect(await restarted).toBe(after);
});
