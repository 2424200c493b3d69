import { Injectable, inject } from '@angular/core';
import { type PermissionKey } from '../../../domain/permissions.ts';
import { AuthService } from './auth-service.ts';

/** What the signed-in user may do. Views follow a change of the user by themselves. */
@Injectable({ providedIn: 'root' })
export class PermissionsService {
  private readonly auth = inject(AuthService);

  hasPermission(key: PermissionKey): boolean {
    return this.isAdmin() || !!this.auth.currentUserValue?.permissions.includes(key);
  }

  seesCosts(): boolean {
    return this.hasPermission('SHOW_COSTS');
  }

  isAdmin(): boolean {
    return this.auth.hasRole('ADMIN');
  }
}
