import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import { type ManagedUser, type Permission } from '../../domain/records/user.ts';
import { ApiService } from '../core/http/api-service.ts';

@Injectable({ providedIn: 'root' })
export class UserManagementService {
  private readonly api = inject(ApiService);

  getUsers(): Observable<ManagedUser[]> {
    return this.api.get('/admin/users');
  }

  getAllPermissions(): Observable<Permission[]> {
    return this.api.get('/admin/users/permissions');
  }

  /** The ids are all that the user may do from now on. */
  updatePermissions(id: number, permissionIds: number[]): Observable<ManagedUser> {
    return this.api.put(`/admin/users/${id}/permissions`, { permissionIds });
  }

  createUser(username: string, password: string): Observable<ManagedUser> {
    return this.api.post('/admin/users', { username, password });
  }

  changePassword(id: number, newPassword: string): Observable<unknown> {
    return this.api.put(`/admin/users/${id}/password`, { newPassword });
  }
}
