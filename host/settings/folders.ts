import {
  accessSync,
  constants,
  existsSync,
  mkdirSync,
  readFileSync,
  readdirSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { homedir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import { StartupFault } from '../texts.ts';

export const DATABASE = 'sarvo_db.sqlite';
/** The data folder of a build that was made for no client in particular. */
const NO_CLIENT = 'data';

/** The application's own folder of this user: the data of its shops and the browser's profile. */
export const homeFolder = (): string => join(homedir(), '.sarvo');

export const dataFolder = (clientCode: string | undefined): string =>
  process.env.SARVO_DATA_DIR
    ? resolve(process.env.SARVO_DATA_DIR)
    : join(homeFolder(), clientCode ?? NO_CLIENT);

/**
 * The client whose shop is the only one in the home folder, for when the configuration that names it can't be read.
 * Any other folder would open as an empty shop.
 */
export function clientOfOnlyShop(home: string, damagedFile: string): string | undefined {
  const folders = existsSync(home) ? readdirSync(home) : [];
  const [folder, ...others] = folders.filter(name => existsSync(join(home, name, DATABASE)));
  if (folder && !others.length) return folder === NO_CLIENT ? undefined : folder;
  throw new StartupFault([
    `This configuration file is damaged or missing, so Sarvo can’t tell where the shop’s data is. Please repair it or install Sarvo again: ${damagedFile}`,
    `ملف الإعدادات هذا تالف أو مفقود، فلا يستطيع سرفو معرفة مكان بيانات المحل. يرجى إصلاحه أو تثبيت سرفو من جديد: ${damagedFile}`,
  ]);
}

/** A filled shop to try things out: nobody misses theirs when it is gone. */
export const demoFolder = (): string => join(homeFolder(), 'demo');

/** Where this user's shops have been opened, the last one at the end. */
const openedFolders = (): string => join(homeFolder(), 'data-folders.txt');
const readOpened = (): string[] =>
  existsSync(openedFolders()) ? readFileSync(openedFolders(), 'utf8').split('\n').filter(Boolean) : [];

export function noteOpened(folder: string): void {
  if (folder === demoFolder()) return;
  const others = readOpened().filter(other => other !== folder);
  try {
    writeFileSync(openedFolders(), [...others, folder, ''].join('\n'));
  } catch {
    // A full disk doesn't keep the shop closed.
  }
}

/** Where the shop was that this user would expect to open, when there is none in the folder. */
export function formerFolder(folder: string): string | undefined {
  // An empty file is what a start leaves that found none.
  if (statSync(join(folder, DATABASE), { throwIfNoEntry: false })?.size) return undefined;
  const opened = readOpened();
  return opened.includes(folder) ? folder : opened.at(-1);
}

/** Creates the folder where it is missing. */
export function requireWritable(folder: string): void {
  try {
    createFolder(folder);
    accessSync(folder, constants.W_OK);
  } catch (error) {
    throw error instanceof StartupFault ? error : notWritable(folder, error);
  }
}

export const notWritable = (folder: string, cause: unknown): StartupFault =>
  new StartupFault(
    [`Sarvo can’t write to its folder: ${folder}`, `لا يستطيع سرفو الكتابة في مجلده: ${folder}`],
    cause,
  );

/** Node's own way to create parents never ends below folders that take none, such as /proc. */
function createFolder(folder: string): void {
  const found = statSync(folder, { throwIfNoEntry: false });
  if (found?.isDirectory()) return;
  if (found)
    throw new StartupFault([
      `Sarvo needs a folder here, but this is a file: ${folder}`,
      `يحتاج سرفو إلى مجلد هنا، لكن هذا ملف: ${folder}`,
    ]);
  createFolder(dirname(folder));
  mkdirSync(folder);
}
