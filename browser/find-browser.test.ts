import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { findBrowser } from './find-browser.ts';

const folder = mkdtempSync(join(tmpdir(), 'sarvo-browser-'));
afterEach(() => {
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true });
});

test.runIf(process.platform === 'linux')('any browser that opens the windows draws documents, too', () => {
  vi.stubEnv('SARVO_BROWSER', undefined);
  vi.stubEnv('DISPLAY', undefined);
  vi.stubEnv('PATH', folder);
  expect(findBrowser()).toBeUndefined();
  writeFileSync(join(folder, 'brave-browser'), '');
  expect(findBrowser()).toBe(join(folder, 'brave-browser'));
});
