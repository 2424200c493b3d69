import { startDesktop } from '../../e2e/harness.ts';
import type { Figure } from './measure.ts';

/** How long a shopkeeper waits after `npm start` on a built tree. */
export async function measureStart(): Promise<Figure[]> {
  return [
    { what: 'First window', value: await timeUntil('/_host/loading.html'), unit: 'ms', most: 2000 },
    { what: 'Ready to sign in', value: await timeUntil(), unit: 'ms' },
  ];
}

async function timeUntil(address?: string): Promise<number> {
  const start = performance.now();
  const { stop } = await startDesktop({}, address);
  const value = performance.now() - start;
  await stop();
  return value;
}
