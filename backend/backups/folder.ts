import { randomUUID } from 'node:crypto';
import { readdir, rm, stat, writeFile } from 'node:fs/promises';
import { isAbsolute, join, resolve } from 'node:path';
import type { BackupSettings } from '../../domain/records/backup.ts';
import { now, today } from '../core/clock.ts';
import { value } from '../core/db.ts';
import { createFolder } from '../core/folders.ts';
import { type Message, invalid } from '../core/refusal.ts';
import { readSettings, saveSettings } from '../core/settings.ts';
import { writeBackup } from './copies.ts';
import { dataFolder } from './shop-file.ts';

const KEPT = 30;
const OWN_NAME = /^sarvo-backup-(\d{4})(\d\d)(\d\d)_(\d\d)(\d\d)(\d\d)\.zip$/;

/** 20261225_093000 */
const stamp = (moment: string): string => moment.replace(/[-:]/g, '').replace('T', '_');
export const backupName = (): string => `sarvo-backup-${stamp(now())}.zip`;

const chosenFolder = (): string | null =>
  readSettings('backup', { directory: null as string | null }).directory;
const defaultFolder = (): string => resolve(dataFolder(), 'backups');
const folder = (): string => chosenFolder() ?? defaultFolder();

/** What the folder really holds, so that nobody relies on a backup that was moved away. */
export async function backupSettings(checkNote: string | null = null): Promise<BackupSettings> {
  const [last] = await backupsIn(folder());
  const file = last ? await stat(join(folder(), last)).catch(() => undefined) : undefined;
  return {
    backupDirectory: chosenFolder(),
    usingDefault: chosenFolder() === null,
    resolvedDirectory: folder(),
    backupCheckNote: checkNote,
    lastBackupAt: file ? last!.replace(OWN_NAME, '$1-$2-$3T$4:$5:$6') : null,
    lastBackupSizeBytes: file?.size ?? null,
  };
}

/** The newest first. */
const backupsIn = async (directory: string): Promise<string[]> =>
  (await readdir(directory).catch(() => []))
    .filter(name => OWN_NAME.test(name))
    .sort()
    .reverse();

export async function chooseFolder(directory: string | null, language: 'en' | 'ar'): Promise<BackupSettings> {
  const chosen = directory?.trim() || null;
  if (chosen !== null) {
    if (!isAbsolute(chosen)) throw invalid(NOT_ABSOLUTE);
    await tryFolder(chosen).catch(() => {
      throw invalid(NOT_WRITABLE);
    });
  }
  saveSettings('backup', { directory: chosen });
  const isBeside = chosen !== null && (await isOnDiskOfData(chosen));
  return backupSettings(isBeside ? SAME_DISK[language === 'ar' ? 1 : 0] : null);
}

async function tryFolder(directory: string): Promise<void> {
  createFolder(directory);
  const probe = join(directory, `.sarvo-${randomUUID()}`);
  await writeFile(probe, 'sarvo', { flag: 'wx' });
  await rm(probe);
}

async function isOnDiskOfData(directory: string): Promise<boolean> {
  const [chosen, data] = await Promise.all([stat(directory), stat(dataFolder())]);
  return chosen.dev === data.dev;
}

let last: Promise<unknown> = Promise.resolve();

/** Writes a backup into the folder, one after the other, and answers its path. Only the newest are kept. */
export function takeBackup(): Promise<string> {
  const taken = last.then(async () => {
    const directory = folder();
    createFolder(directory);
    const path = join(directory, backupName());
    await writeBackup(path);
    for (const name of (await backupsIn(directory)).slice(KEPT))
      await rm(join(directory, name), { force: true });
    return path;
  });
  last = taken.catch(() => {});
  return taken;
}

export async function lastBackup(): Promise<string | undefined> {
  const [name] = await backupsIn(folder());
  return name && join(folder(), name);
}

/** A shop that nobody has set up yet has nothing to lose. */
export async function isBackupDue(): Promise<boolean> {
  if (!value<number>('SELECT EXISTS (SELECT 1 FROM users)')) return false;
  const { lastBackupAt } = await backupSettings();
  return lastBackupAt?.slice(0, 10) !== today();
}

const NOT_ABSOLUTE: Message = [
  'Enter the whole path of the folder, from the drive on.',
  'أدخل مسار المجلد كاملاً بدءاً من القرص.',
];
const NOT_WRITABLE: Message = [
  'Sarvo can’t write into this folder. Choose another one.',
  'لا يستطيع سرفو الكتابة في هذا المجلد. اختر مجلداً آخر.',
];
const SAME_DISK: Message = [
  'This folder is on the same disk as the shop’s data: keep a copy elsewhere, too.',
  'هذا المجلد على القرص نفسه الذي يحوي بيانات المحل: احتفظ بنسخة في مكان آخر أيضاً.',
];
