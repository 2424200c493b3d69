import { lstatSync, mkdtempSync, rmSync, symlinkSync } from 'node:fs';
import { hostname, tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { startBrowserProcess } from './browser-process.ts';

test.runIf(process.platform !== 'win32').each([
  ['that had another name then', 'old-name', false],
  ['that kept its name', hostname(), true],
])('a profile left by a power cut on a computer %s', async (_what, name, isKept) => {
  const profile = mkdtempSync(join(tmpdir(), 'sarvo-profile-'));
  onTestFinished(() => rmSync(profile, { recursive: true }));
  const mark = join(profile, 'SingletonLock');
  symlinkSync(`${name}-4711`, mark);
  await startBrowserProcess('true', profile, []).closed;
  expect(lstatSync(mark, { throwIfNoEntry: false }) !== undefined).toBe(isKept);
});
