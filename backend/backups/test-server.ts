import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';

/** A shop's server in a process and folder of its own, which can end and start again. */
export async function startServer(env: NodeJS.ProcessEnv = {}) {
  const folder = mkdtempSync(join(tmpdir(), 'sarvo-backups-'));
  const file = join(folder, 'sarvo_db.sqlite');
  const port = await freePort();
  const api = `http://127.0.0.1:${port}/api`;
  let token = '';
  let child: ChildProcess;

  async function start(): Promise<void> {
    child = spawn(process.execPath, [resolve(import.meta.dirname, '../main.ts')], {
      env: {
        ...process.env,
        SARVO_PORT: String(port),
        SARVO_DB_FILE: file,
        SARVO_LOG_FILE: join(folder, 'backend.log'),
        ...env,
      },
      stdio: ['ignore', 'ignore', 'inherit'],
    });
    while (
      !(await fetch(`${api}/health`).then(
        answer => answer.ok,
        () => false,
      ))
    ) {
      if (child.exitCode !== null) throw new Error(`The server ended with ${child.exitCode}`);
      await sleep(20);
    }
  }

  async function signIn(username = 'owner', password = 'secret'): Promise<void> {
    const body = { username, password };
    token = (await call<{ token: string }>('POST', '/auth/login', body)).token;
  }

  const request = (method: string, path: string, body?: object, more?: object): Promise<Response> =>
    fetch(api + path, {
      method,
      headers: {
        'Accept-Language': 'en',
        ...(token && { Authorization: `Bearer ${token}` }),
        ...(body && !(body instanceof FormData) && { 'Content-Type': 'application/json' }),
        ...more,
      },
      body: body instanceof FormData ? body : body && JSON.stringify(body),
    });

  async function call<Answer>(method: string, path: string, body?: object): Promise<Answer> {
    const answer = await request(method, path, body);
    if (!answer.ok) throw new Error(`${method} ${path}: ${answer.status} ${await answer.text()}`);
    return (await answer.json()) as Answer;
  }

  const restore = (archive: Uint8Array, action = 'restore'): Promise<Response> => {
    const form = new FormData();
    form.append('file', new Blob([new Uint8Array(archive)]), 'backup.zip');
    return request('POST', `/admin/database/${action}`, form);
  };

  const ended = async (): Promise<number | null> => {
    if (child.exitCode === null && child.signalCode === null) await once(child, 'exit');
    return child.exitCode;
  };

  async function stop(): Promise<void> {
    child.kill('SIGKILL');
    await ended();
    rmSync(folder, { recursive: true, force: true, maxRetries: 3 });
  }

  await start();
  await signIn();
  return {
    folder,
    file,
    port,
    start,
    signIn,
    request,
    call,
    restore,
    ended,
    stop,
    kill: () => child.kill('SIGKILL'),
    backup: async () => new Uint8Array(await (await request('GET', '/admin/database/export')).arrayBuffer()),
  };
}

const freePort = (): Promise<number> =>
  new Promise(done => {
    const server = createServer().listen(0, () => {
      const { port } = server.address() as { port: number };
      server.close(() => done(port));
    });
  });
