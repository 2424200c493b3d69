import { spawn } from 'node:child_process';
import type { Readable, Writable } from 'node:stream';
import { connectDevtools, type Devtools, type DevtoolsEvent } from './devtools.ts';

export interface BrowserProcess {
  devtools: Devtools;
  close(): Promise<void>;
  readonly closed: Promise<void>;
}

export const browserArguments = (profile: string): string[] => [
  `--user-data-dir=${profile}`,
  '--no-first-run',
  '--no-default-browser-check',
  '--hide-crash-restore-bubble',
  '--password-store=basic',
  // A document that no printer took is printed from a window of its own, long after the last click.
  '--disable-popup-blocking',
  // The sandbox refuses root, and a bar in the window would complain about the missing sandbox.
  ...(process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []),
  ...(process.env.SARVO_BROWSER_ARGS?.split(' ') ?? []),
];

/** Starts the browser without a window. It is steered over two pipes, which no other program can reach. */
export function startBrowserProcess(
  program: string,
  args: readonly string[],
  onEvent: (event: DevtoolsEvent) => void = () => {},
): BrowserProcess {
  const child = spawn(program, [...args, '--remote-debugging-pipe', '--no-startup-window'], {
    detached: process.platform !== 'win32',
    stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
  });
  const closed = new Promise<void>(resolve => {
    child.once('exit', () => resolve());
    child.once('error', () => resolve());
  });
  const [, , , input, output] = child.stdio as unknown as [null, null, null, Writable, Readable];
  const devtools = connectDevtools(input, output, onEvent);
  return {
    devtools,
    async close() {
      void devtools.send('Browser.close').catch(() => {});
      const impatient = setTimeout(() => child.kill(), 3000);
      await closed;
      clearTimeout(impatient);
    },
    closed,
  };
}
