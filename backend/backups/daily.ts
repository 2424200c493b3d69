import { isDriveBehind, sendToDrive } from './drive.ts';
import { isBackupDue, lastBackup, takeBackup } from './folder.ts';

/** Shops that open in the morning need their computer for something else first. */
const FIRST_AFTER = 5 * 60_000;
const LOOK_EVERY = 30 * 60_000;
/** A shop just set up or restored has none at all. */
const LOOK_FOR_FIRST = 2 * 60_000;

/**
 * Takes a backup on every day on which the computer runs, and sends it to the Drive where one is connected. Later ones of
 * the same day take its place.
 */
export function backUpDaily(log: (line: string) => void): void {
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
  const path = (await isBackupDue()) ? await takeBackup() : await lastBackup();
  if (!path || !isDriveBehind()) return;
  const { success, message } = await sendToDrive(async () => path, 'en');
  if (!success) log(`The backup was not sent to Google Drive: ${message}`);
}
