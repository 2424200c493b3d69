import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { appendHostLog, setLogFolder } from './host-log.ts';
import { newFolder } from './testing.ts';

test('the log keeps its last 512 KiB once it has passed 2 MiB, and never throws', () => {
  appendHostLog('before the folder is known');
  const folder = newFolder();
  const file = join(folder, 'host.log');
  setLogFolder(folder);
  writeFileSync(file, 'x'.repeat(2 * 1024 * 1024 - 4) + 'last');
  appendHostLog('kept whole');
  expect(readFileSync(file).length).toBeGreaterThan(2 * 1024 * 1024);
  appendHostLog('cut');
  const text = readFileSync(file, 'utf8');
  expect(text).toMatch(/^x+last\[.+Z\] kept whole\n\[\d{4}-\d\d-\d\dT[\d:.]+Z\] cut\n$/);
  expect(text.length).toBe(512 * 1024 + text.length - text.lastIndexOf('['));

  setLogFolder(join(folder, 'missing'));
  appendHostLog('nowhere');
});
