import { run, value } from './db.ts';
import { longRead } from './long-read.ts';
import { invalid } from './refusal.ts';

export const note = longRead(import.meta.url, function note() {
  return value<string>(`SELECT value FROM settings WHERE key = 'note'`);
});
export const refused = longRead(import.meta.url, function refused(rights: ReadonlySet<string>) {
  throw invalid(['No {what}', 'لا {what}'], { what: [...rights].join() });
});
export const writing = longRead(import.meta.url, function writing() {
  return run('DELETE FROM settings');
});
export const greedy = longRead(import.meta.url, function greedy() {
  for (const hoard: unknown[] = []; ;) hoard.push(new Array(1e6).fill(0.5));
});
export const endless = longRead(
  import.meta.url,
  function endless() {
    for (;;);
  },
  { seconds: 1 },
);
