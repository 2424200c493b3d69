import { readFile } from 'node:fs/promises';
import { extname, join, normalize } from 'node:path';

/**
 * The address of the built screens in the host's windows. Requests to it are answered from files and never leave the
 * browser, so the local store stays the same whatever port the backend gets.
 */
export const LOCAL_ORIGIN = 'http://screens.localhost';

const TYPES: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.webmanifest': 'application/manifest+json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
};

interface LocalFile {
  responseCode: number;
  responseHeaders: { name: string; value: string }[];
  body: string;
}

/** Reads the file behind an address. `folders` maps the beginnings of paths to folders; the longest comes first. */
export async function readLocalPage(
  url: string,
  folders: Readonly<Record<string, string>>,
): Promise<LocalFile> {
  try {
    // A parsed address holds no "..", but an encoded one may decode to it.
    const path = normalize(decodeURIComponent(new URL(url).pathname)).replaceAll('\\', '/');
    const prefix = Object.keys(folders).find(start => path.startsWith(start))!;
    const name = path.slice(prefix.length) || 'index.html';
    const body = await readFile(join(folders[prefix]!, name), 'base64');
    const type = TYPES[extname(name)] ?? 'application/octet-stream';
    return { responseCode: 200, responseHeaders: [{ name: 'Content-Type', value: type }], body };
  } catch {
    return { responseCode: 404, responseHeaders: [], body: '' };
  }
}
