import { value } from '../core/db.ts';
import { countDay } from './backup-days.ts';
import { isDriveBehind, sendToDrive } from './drive.ts';
import { ageOf, lastBackup, takeBackup } from './kept-backups.ts';
import { dataFolder } from './shop-file.ts';

/** Shops that open in the morning need their computer for something else first. */
const FIRST_AFTER = 5 * 60_000;
const LOOK_EVERY = 30 * 60_000;
/** A shop just set up or restored has none at all. */
const LOOK_FOR_FIRST = 2 * 60_000;
/** A computer that dies takes no more than three hours of work along: until the next look it gets half an hour older. */
const AGAIN_AFTER = 2.5 * 3_600_000;

/**
 * Takes a backup on every day on which the computer runs, and sends it to the Drive where one is connected. Later ones of
 * the same day take its place.
 */
export function backUpOnSchedule(log: (line: string) => void): void {
  // Sending may take longer than the time between two looks.
  async function look(): Promise<void> {
    let hasFailed = false;
    await backUpWhenDue(log).catch(error => {
      hasFailed = true;
      log(`The daily backup failed: ${(error as Error).stack ?? error}`);
    });
    lookIn(hasFailed || (await lastBackup()) ? LOOK_EVERY : LOOK_FOR_FIRST);
  }
  const lookIn = (time: number) => void setTimeout(() => void look(), time).unref();
  void lastBackup().then(last => lookIn(last ? FIRST_AFTER : LOOK_FOR_FIRST));
}

/** The Drive gets the day's backup at a later look when the internet is gone at first. */
export async function backUpWhenDue(log: (line: string) => void): Promise<void> {
  const path = (await isDue()) ? await takeBackup() : await lastBackup();
  if (!path || !isDriveBehind()) return;
  const { success, message } = await sendToDrive(async () => path, 'en');
  if (!success) log(`The backup was not sent to Google Drive: ${message}`);
}

/** A shop that nobody has set up yet has nothing to lose. */
async function isDue(): Promise<boolean> {
  if (!value<number>('SELECT EXISTS (SELECT 1 FROM users)')) return false;
  const isNewDay = countDay(dataFolder()).isDue;
  const last = await lastBackup();
  return isNewDay || !last || !isRecent(last);
}

/** One that lies ahead was taken with another clock. */
function isRecent(backup: string): boolean {
  const age = ageOf(backup);
  return age >= 0 && age < AGAIN_AFTER;
}
