import { Injectable, inject } from '@angular/core';
import { type Observable } from 'rxjs';
import { type ManagedUser, type Permission } from '../../domain/records/user.ts';
import { ApiService } from '../core/http/api-service.ts';
import { type Edit } from '../core/http/edit.ts';

/** All that a user may do. */
export interface Rights {
  permissionIds: number[];
}

@Injectable({ providedIn: 'root' })
export class UserManagementService {
  private readonly api = inject(ApiService);

  getUsers(): Observable<ManagedUser[]> {
    return this.api.get('/admin/users');
  }

  getAllPermissions(): Observable<Permission[]> {
    return this.api.get('/admin/users/permissions');
  }

  updatePermissions(id: number, edit: Edit<ManagedUser, Rights>, typed: Rights): Observable<ManagedUser> {
    return this.api.edit(`/admin/users/${id}/permissions`, edit, typed, {
      path: '/admin/users',
      find: (users: ManagedUser[]) => users.find(user => user.id === id),
    });
  }

  createUser(username: string, password: string): Observable<ManagedUser> {
    return this.api.post('/admin/users', { username, password });
  }

  changePassword(id: number, newPassword: string): Observable<unknown> {
    return this.api.set(`/admin/users/${id}/password`, 'newPassword', newPassword);
  }
}
