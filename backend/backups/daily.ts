import { isDriveBehind, sendToDrive } from './drive.ts';
import { isBackupDue, lastBackup, takeBackup } from './folder.ts';

/** Shops that open in the morning need their computer for something else first. */
const FIRST_AFTER = 5 * 60_000;
const LOOK_EVERY = 30 * 60_000;

/** Takes a backup on every day on which the computer runs, and sends it to the Drive where one is connected. */
export function backUpDaily(log: (line: string) => void): void {
  // Sending may take longer than the time between two looks.
  const look = () =>
    void backUpWhenDue(log)
      .catch(error => log(`The daily backup failed: ${(error as Error).stack ?? error}`))
      .finally(() => setTimeout(look, LOOK_EVERY).unref());
  setTimeout(look, FIRST_AFTER).unref();
}

/** The Drive gets the day's backup at a later look when the internet is gone at first. */
export async function backUpWhenDue(log: (line: string) => void): Promise<void> {
  const path = (await isBackupDue()) ? await takeBackup() : await lastBackup();
  if (!path || !isDriveBehind()) return;
  const { success, message } = await sendToDrive(async () => path, 'en');
  if (!success) log(`The backup was not sent to Google Drive: ${message}`);
}
