import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { newFolder } from '../testing.ts';
import { deletePosConfig, loadPosConfig, savePosConfig } from './terminal-config.ts';

test('the server is remembered; a file that names none counts as missing', () => {
  const file = join(newFolder(), 'new', 'pos-config.json');
  expect(loadPosConfig(file)).toBeUndefined();
  const config = { host: '192.168.1.20', port: '8082', terminalName: 'صندوق 2' };
  savePosConfig(file, config);
  expect(loadPosConfig(file)).toEqual(config);
  for (const damaged of ['{"host":', 'null', '[]', '"192.168.1.20"', '{"host":"a"}']) {
    writeFileSync(file, damaged);
    expect(loadPosConfig(file), damaged).toBeUndefined();
  }
  deletePosConfig(file);
  deletePosConfig(file);
});
