import { dirname } from 'node:path';
import { databaseFile } from '../core/db.ts';
import { refuse } from '../core/refusal.ts';

/** The file that backups are made of. A shop in memory, as tests open it, has none. */
export function shopFile(): string {
  const file = databaseFile();
  if (file) return file;
  throw refuse(409, 'CONFLICT', ['This shop is not kept in a file.', 'بيانات هذا المحل غير محفوظة في ملف.']);
}

export const dataFolder = (): string => dirname(shopFile());
