import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import { type BackupSettings } from '../../domain/records/backup.ts';
import { ApiService } from '../core/http/api-service.ts';

@Injectable({ providedIn: 'root' })
export class BackupSettingsService {
  private readonly api = inject(ApiService);

  get(): Observable<BackupSettings> {
    return this.api.get('/backup-settings');
  }

  /** What keeps backups from being taken, in words; nothing while all is well. */
  problems(): Observable<string[]> {
    return this.api.get('/backup-settings/problems');
  }

  /** Null for the default folder. */
  save(backupDirectory: string | null): Observable<BackupSettings> {
    return this.api.put('/backup-settings', { backupDirectory });
  }
}
