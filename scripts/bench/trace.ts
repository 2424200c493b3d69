import { type Page } from 'puppeteer-core';

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** Microseconds. */
  ts: number;
  dur?: number;
  args: { data?: { type?: string } };
}

/**
 * For each event of the kind that happens during an action, in any page: how long the page's main thread works until
 * the outcome is drawn, in milliseconds. Waiting for the screen's next frame doesn't count.
 */
export async function workUntilDrawn(
  page: Page,
  kind: 'keydown' | 'textInput' | 'pointermove',
  action: () => Promise<void>,
): Promise<number[]> {
  const events = await eventsOf(page, action);
  return events
    .filter(({ name, args }) => name === 'EventDispatch' && args.data?.type === kind)
    .map(({ ts, pid, tid }) => {
      const after = events.filter(event => event.pid === pid && event.tid === tid && end(event) > ts);
      const drawn = end(after.find(event => event.name === 'Commit' && event.ts > ts)!);
      const tasks = after.filter(event => event.name === 'RunTask' && event.ts < drawn);
      return tasks.reduce((sum, task) => sum + Math.min(end(task), drawn) - Math.max(task.ts, ts), 0) / 1000;
    });
}

/** The longest time in milliseconds that an action keeps a page from doing anything else. */
export async function longestPause(page: Page, action: () => Promise<void>): Promise<number> {
  const events = await eventsOf(page, action);
  const { pid, tid } = events.find(({ name }) => name === 'Layout')!;
  const tasks = events.filter(event => event.name === 'RunTask' && event.pid === pid && event.tid === tid);
  return Math.max(...tasks.map(({ dur = 0 }) => dur)) / 1000;
}

async function eventsOf(page: Page, action: () => Promise<void>): Promise<TraceEvent[]> {
  await page.tracing.start({ categories: ['devtools.timeline', 'disabled-by-default-devtools.timeline'] });
  await action();
  const trace = await page.tracing.stop();
  const { traceEvents } = JSON.parse(Buffer.from(trace!).toString()) as { traceEvents: TraceEvent[] };
  return traceEvents.filter(({ dur }) => dur !== undefined).sort((a, b) => a.ts - b.ts);
}

const end = ({ ts, dur = 0 }: TraceEvent) => ts + dur;
