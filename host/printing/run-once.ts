import type { AppWindow } from '../runtime/app-window.ts';
import type { Windows } from './previews.ts';

interface Job {
  answer: Promise<boolean>;
  window?: AppWindow;
}

/** Runs jobs so that a document whose button is pressed twice comes out once: its window comes to the front instead. */
export function runOnce(browser: Windows) {
  const running = new Map<string, Job>();

  return (html: string, start: (windows: Windows) => Promise<boolean>): Promise<boolean> => {
    const known = running.get(html);
    if (known) {
      void known.window?.bringToFront().catch(() => {});
      return known.answer;
    }
    const job: Partial<Job> = {};
    const openWindow: Windows['openWindow'] = async (...args) =>
      (job.window = await browser.openWindow(...args));
    const answer = start({ openWindow }).finally(() => running.delete(html));
    running.set(html, Object.assign(job, { answer }));
    return answer;
  };
}
