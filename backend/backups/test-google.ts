import { createHash } from 'node:crypto';
import { type IncomingMessage, createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { buffer, text } from 'node:stream/consumers';

/** Plays Google: the page that asks for consent, the tokens, and the Drive. */
export async function startGoogle() {
  const google = {
    url: '',
    env: {} as NodeJS.ProcessEnv,
    files: [] as { name: string; bytes: Buffer }[],
    /** How many bytes of the next upload arrive before the line breaks. */
    breaksAfter: 0,
    isRevoked: false,
    isDown: false,
    stop: () => server.close(),
  };
  let challenge = '';
  const upload = { name: '', size: 0, held: Buffer.alloc(0) as Buffer };

  const server = createServer(async (request, response) => {
    const { pathname, searchParams } = new URL(request.url!, google.url);
    const json = (status: number, body: object) =>
      response.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(body));
    const isAllowed = () => request.headers.authorization === 'Bearer access-1';

    if (google.isDown) return json(503, {});
    switch (`${request.method} ${pathname}`) {
      case 'GET /o/oauth2/v2/auth': {
        challenge = searchParams.get('code_challenge')!;
        const back = `${searchParams.get('redirect_uri')}?state=${searchParams.get('state')}&code=code-1`;
        return response.writeHead(200, { 'Content-Type': 'text/html' }).end(`<a href="${back}">Allow</a>`);
      }
      case 'POST /token': {
        const fields = new URLSearchParams(await text(request));
        const proof = createHash('sha256')
          .update(fields.get('code_verifier') ?? '')
          .digest('base64url');
        const isGranted =
          fields.get('client_secret') === 'secret' &&
          (fields.get('code') === 'code-1' ? proof === challenge : fields.get('refresh_token') === 'grant-1');
        if (!isGranted || google.isRevoked) return json(400, { error: 'invalid_grant' });
        return json(200, {
          access_token: 'access-1',
          ...(fields.has('code') && { refresh_token: 'grant-1' }),
        });
      }
      case 'POST /revoke':
        google.isRevoked = new URLSearchParams(await text(request)).get('token') === 'grant-1';
        return json(200, {});
      case 'GET /drive/v3/about':
        return isAllowed() ? json(200, { user: { emailAddress: 'owner@example.org' } }) : json(401, {});
      case 'POST /upload/drive/v3/files': {
        if (!isAllowed()) return json(401, {});
        upload.name = (JSON.parse(await text(request)) as { name: string }).name;
        upload.size = Number(request.headers['x-upload-content-length']);
        upload.held = Buffer.alloc(0);
        return response.writeHead(200, { Location: `${google.url}/session-1` }).end();
      }
      case 'PUT /session-1': {
        if (google.breaksAfter) {
          const { socket } = request;
          upload.held = await firstBytes(request, google.breaksAfter);
          google.breaksAfter = 0;
          return socket.destroy();
        }
        const start = /^bytes (\d+)-/.exec(request.headers['content-range']!)?.[1];
        const bytes = await buffer(request);
        if (start !== undefined) upload.held = Buffer.concat([upload.held.subarray(0, Number(start)), bytes]);
        if (upload.held.length < upload.size) {
          return response.writeHead(308, { Range: `bytes=0-${upload.held.length - 1}` }).end();
        }
        google.files.push({ name: upload.name, bytes: upload.held });
        return json(200, { size: String(upload.held.length) });
      }
      default:
        return json(404, {});
    }
  });
  await new Promise<void>(done => server.listen(0, '127.0.0.1', done));
  google.url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  google.env = {
    SARVO_GOOGLE_CLIENT_ID: 'client',
    SARVO_GOOGLE_CLIENT_SECRET: 'secret',
    SARVO_GOOGLE_ACCOUNTS_URL: google.url,
    SARVO_GOOGLE_OAUTH_URL: google.url,
    SARVO_GOOGLE_API_URL: google.url,
  };
  return google;
}

async function firstBytes(request: IncomingMessage, wanted: number): Promise<Buffer> {
  let held = Buffer.alloc(0);
  for await (const bytes of request) {
    held = Buffer.concat([held, bytes as Buffer]);
    if (held.length >= wanted) break;
  }
  return held.subarray(0, wanted);
}
