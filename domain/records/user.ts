import type { PermissionKey } from '../permissions.ts';

/** In characters. */
export const SHORTEST_PASSWORD = 4;

export interface Permission {
  id: number;
  key: PermissionKey;
  arTranslation: string;
}

export interface ManagedUser {
  id: number;
  username: string;
  /** `ADMIN` holds every right, whatever is listed. */
  role: string;
  permissions: Permission[];
}
