import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const ON_PATH = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'microsoft-edge',
  'brave-browser',
];
const ON_MAC = ['Google Chrome', 'Chromium', 'Microsoft Edge', 'Brave Browser'];
const ON_WINDOWS = [
  'Google\\Chrome\\Application\\chrome.exe',
  'Microsoft\\Edge\\Application\\msedge.exe',
  'Chromium\\Application\\chrome.exe',
];

function candidates(): string[] {
  const { env, platform } = process;
  if (env.SARVO_BROWSER) return [env.SARVO_BROWSER];
  if (platform === 'darwin') return ON_MAC.map(name => `/Applications/${name}.app/Contents/MacOS/${name}`);
  if (platform === 'win32') {
    const roots = [env['ProgramFiles'], env['ProgramFiles(x86)'], env['LOCALAPPDATA']].filter(
      root => root !== undefined,
    );
    return ON_WINDOWS.flatMap(path => roots.map(root => join(root, path)));
  }
  const folders = (env.PATH ?? '').split(delimiter);
  return ON_PATH.flatMap(name => folders.map(folder => join(folder, name)));
}

export const findBrowser = (): string | undefined => candidates().find(existsSync);

/** None where there is no display to draw windows on. */
export function findBrowserForWindows(): string | undefined {
  const { DISPLAY, WAYLAND_DISPLAY } = process.env;
  return process.platform === 'linux' && !DISPLAY && !WAYLAND_DISPLAY ? undefined : findBrowser();
}
