import { readConnection } from './drive-connection.ts';
import { sendToDrive } from './drive.ts';
import { isBackupDue, takeBackup } from './folder.ts';

/** Shops that open in the morning need their computer for something else first. */
const FIRST_AFTER = 5 * 60_000;
const LOOK_EVERY = 30 * 60_000;

/** Takes a backup on every day on which the computer runs, and sends it to the Drive where one is connected. */
export function backUpDaily(log: (line: string) => void): void {
  const look = () =>
    void backUpWhenDue(log).catch(error =>
      log(`The daily backup failed: ${(error as Error).stack ?? error}`),
    );
  setTimeout(() => {
    look();
    setInterval(look, LOOK_EVERY).unref();
  }, FIRST_AFTER).unref();
}

async function backUpWhenDue(log: (line: string) => void): Promise<void> {
  if (!(await isBackupDue())) return;
  const path = await takeBackup();
  if (!readConnection().sealedGrant) return;
  const { success, message } = await sendToDrive(async () => path, 'en');
  if (!success) log(`The backup was not sent to Google Drive: ${message}`);
}
