import { spawn } from 'node:child_process';
import { join, resolve } from 'node:path';
import { findBrowserForWindows } from '../browser/find-browser.ts';
import { loadEnvFile } from './settings/env-file.ts';
import { homeFolder, requireWritable } from './settings/folders.ts';
import { Terminal } from './terminal/terminal.ts';
import { StartupFault } from './texts.ts';

// A further till of the shop: it keeps no data of its own and sells for the main computer.
const root = resolve(import.meta.dirname, '..');
let quitting = false;

for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => quit());

for (const [en] of loadEnvFile(join(root, '.env'))) console.error(en);
const program = findBrowserForWindows();
if (!program) {
  console.error('A till needs a display and Chromium, Chrome or Edge.');
  process.exit(1);
}
const home = homeFolder();
let terminal: Terminal | undefined;
try {
  requireWritable(home);
  terminal = new Terminal({
    program,
    profile: join(home, '_terminal'),
    webDir: resolve(process.env.SARVO_WEB_DIR || join(root, 'dist/web')),
    configFile: join(home, 'pos-config.json'),
    quit,
    restart: () => quit(true),
  });
  await terminal.open();
} catch (error) {
  if (!quitting) {
    console.error(error instanceof StartupFault ? error.text.join('\n') : error);
    process.exit(1);
  }
}

async function quit(again = false): Promise<void> {
  if (quitting) return;
  quitting = true;
  await terminal?.close();
  if (again) spawn(process.execPath, process.argv.slice(1), { detached: true, stdio: 'inherit' }).unref();
  process.exit(0);
}
