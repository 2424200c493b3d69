import { accessSync, constants, mkdirSync } from 'node:fs';
import { homedir } from 'node:os';
import { join, resolve } from 'node:path';
import { StartupFault } from '../texts.ts';

/** The application's own folder of this user: the data of its shops and the browser's profile. */
export const homeFolder = (): string => join(homedir(), '.sarvo');

export const dataFolder = (clientCode: string | undefined): string =>
  process.env.SARVO_DATA_DIR ? resolve(process.env.SARVO_DATA_DIR) : join(homeFolder(), clientCode ?? 'data');

/** Creates the folder where it is missing. */
export function requireWritable(folder: string): void {
  try {
    mkdirSync(folder, { recursive: true });
    accessSync(folder, constants.W_OK);
  } catch (error) {
    throw new StartupFault(
      [`Sarvo can’t write to its folder: ${folder}`, `لا يستطيع سرفو الكتابة في مجلده: ${folder}`],
      error,
    );
  }
}
