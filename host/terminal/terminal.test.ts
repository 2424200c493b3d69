import { once } from 'node:events';
import { writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { newFolder } from '../testing.ts';
import { checkHandshake } from './handshake.ts';
import { deletePosConfig, loadPosConfig, savePosConfig } from './terminal-config.ts';

test.each([
  [200, '{"reachable":true}', undefined],
  [200, '{"reachable":false}', 'Could not reach a Sarvo server at that address.'],
  [500, '{"reachable":true}', 'Server responded with an error (HTTP 500).'],
  [200, '<html>', /^Could not reach localhost:\d+ — check the server address and try again\.$/],
])('a server that answers %i %s', async (status, body, problem) => {
  const server = createServer((request, response) => {
    response.writeHead(request.url === '/api/pos/handshake' ? status : 404).end(body);
  }).listen(0);
  onTestFinished(() => void server.close());
  await once(server, 'listening');
  const port = String((server.address() as { port: number }).port);
  const message = await checkHandshake({ host: 'localhost', port, terminalName: '' });
  if (problem) expect(message?.[0]).toMatch(problem);
  else expect(message).toBeUndefined();
});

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
