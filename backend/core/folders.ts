import { existsSync, mkdirSync } from 'node:fs';
import { dirname } from 'node:path';

/** Node's own way to create parents never ends below folders that take none, such as /proc; the host has the same. */
export function createFolder(folder: string): void {
  if (existsSync(folder)) return;
  createFolder(dirname(folder));
  mkdirSync(folder);
}
