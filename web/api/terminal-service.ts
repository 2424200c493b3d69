import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import { type ServerInfo, type TerminalDeviceList } from '../../domain/records/terminal.ts';
import { ApiService } from '../core/http/api-service.ts';

/** The tills and phones of the shop. */
@Injectable({ providedIn: 'root' })
export class TerminalService {
  private readonly api = inject(ApiService);

  serverInfo(): Observable<ServerInfo> {
    return this.api.get('/pos/server-info');
  }

  getAll(): Observable<TerminalDeviceList> {
    return this.api.get('/terminal-devices');
  }

  rename(id: number, name: string): Observable<unknown> {
    return this.api.set(`/terminal-devices/${id}/name`, 'name', name);
  }

  remove(id: number): Observable<unknown> {
    return this.api.delete(`/terminal-devices/${id}`);
  }
}
