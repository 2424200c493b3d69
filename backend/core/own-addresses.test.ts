import { expect, it } from 'vitest';
import { openTestShop } from '../testing.ts';
import { run } from './db.ts';

it.each([
  ['the shop’s own page', 'localhost:8082', 'http://localhost:8082', 200],
  ['another till’s browser', '192.168.1.20:8082', 'http://192.168.1.20:8082', 200],
  ['a till’s window', 'counter:8082', 'http://screens.localhost', 200],
  ['the phone app', '192.168.1.20:8082', 'https://localhost', 200],
  ['an online store', 'rana-api.sarvo.example', 'https://rana.sarvo.example', 200],
  ['a program without a page', '[::1]:8082', undefined, 200],
  ['a foreign page', 'localhost:8082', 'https://evil.example', 403],
  ['a page without an address', 'localhost:8082', 'null', 403],
  ['another page of this computer', 'localhost:8082', 'http://localhost:3000', 403],
  ['a foreign name for this computer', 'evil.example:8082', 'http://evil.example:8082', 403],
  ['the same, asking only', 'evil.example:8082', undefined, 403],
])('a first sign-in from %s', async (_from, host, origin, status) => {
  const { app } = await openTestShop();
  run('DELETE FROM users');
  const payload = { username: 'boss', password: 'secret' };
  const headers = { host, ...(origin && { origin }) };
  const answer = await app.inject({ method: 'POST', url: '/api/auth/login', payload, headers });
  expect(answer.statusCode).toBe(status);
  expect(answer.headers['access-control-allow-origin']).toBe(status === 200 ? origin : undefined);
});
