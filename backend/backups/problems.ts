import { type Language, type Text, inLanguage } from '../../domain/language.ts';
import { value } from '../core/db.ts';
import { readDays } from './backup-days.ts';
import { driveStatus } from './drive.ts';
import { dataFolder } from './shop-file.ts';

const LONGEST = 2;

/** What the owner has to know of backups that no longer work, each with its reason. */
export function backupProblems(language: Language): string[] {
  const days = readDays(dataFolder());
  if (!days || !value<number>('SELECT EXISTS (SELECT 1 FROM users)')) return [];
  const say = (text: Text) => inLanguage(text, language);
  const problems: string[] = [];
  if (days.day - days.lastDay >= LONGEST)
    problems.push(`${say(NO_BACKUP)} ${days.failure ? say(days.failure) : ''}`.trim());
  const drive = driveStatus(language);
  const reason = drive.reconnectMessage ?? drive.lastErrorMessage;
  if (reason && (drive.reconnectNeeded || days.day - days.lastDriveDay >= LONGEST))
    problems.push(`${say(NO_COPY)} ${reason}`);
  return problems;
}

const NO_BACKUP: Text = [
  'No backup could be taken for two days or more.',
  'لم تؤخذ أي نسخة احتياطية منذ يومين أو أكثر.',
];
const NO_COPY: Text = [
  'No backup has reached Google Drive lately.',
  'لم تصل أي نسخة احتياطية إلى Google Drive مؤخراً.',
];
