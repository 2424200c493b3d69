import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import { type DriveBackupResult, type GoogleDriveBackupStatus } from '../../domain/records/backup.ts';
import { ApiService } from '../core/http/api-service.ts';

@Injectable({ providedIn: 'root' })
export class GoogleDriveBackupService {
  private readonly api = inject(ApiService);

  status(): Observable<GoogleDriveBackupStatus> {
    return this.api.get('/backup/google-drive/status');
  }

  connect(): Observable<{ consentUrl: string }> {
    return this.api.post('/backup/google-drive/connect', {}, { takesLong: true });
  }

  disconnect(): Observable<unknown> {
    return this.api.post('/backup/google-drive/disconnect', {}, { takesLong: true });
  }

  backupNow(): Observable<DriveBackupResult> {
    return this.api.post('/backup/google-drive/backup-now', {}, { takesLong: true });
  }
}
