import type { FastifyInstance, InjectOptions } from 'fastify';
import { createApp } from './app.ts';
import { openDatabase } from './core/db.ts';

/** A shop of its own in memory, with its administrator signed in. */
export async function openTestShop() {
  openDatabase(':memory:');
  const problems: string[] = [];
  const app = await createApp({
    health: { schemaReady: true, ready: true },
    log: line => problems.push(line),
  });
  const { token } = (await call(app, 'POST', '/auth/login', { username: 'owner', password: 'secret' })).body;
  const as =
    (sender: string) =>
    (method: Method, path: string, body?: object, headers: Record<string, string> = {}) =>
      call(app, method, path, body, {
        authorization: `Bearer ${sender}`,
        'accept-language': 'en',
        ...headers,
      });
  const upload = async (path: string, file: Buffer) => {
    const body = new FormData();
    body.append('file', new Blob([new Uint8Array(file)]), 'file.xlsx');
    const request = new Request('http://shop', { method: 'POST', body });
    return call(app, 'POST', path, Buffer.from(await request.arrayBuffer()), {
      authorization: `Bearer ${token}`,
      'accept-language': 'en',
      'content-type': request.headers.get('content-type')!,
    });
  };
  return { app, token: token as string, as, admin: as(token), upload, problems };
}

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE' | 'HEAD';

async function call(
  app: FastifyInstance,
  method: Method,
  path: string,
  payload?: object,
  headers: Record<string, string> = {},
) {
  const answer = await app.inject({ method, url: `/api${path}`, headers, payload } as InjectOptions);
  const isJson = answer.headers['content-type']?.toString().startsWith('application/json');
  return {
    status: answer.statusCode,
    // Tests read answers of every shape; their expectations check the fields.
    // eslint-disable-next-line @typescript-eslint/no-explicit-any
    body: (isJson ? answer.json() : answer.body) as any,
    headers: answer.headers,
  };
}
