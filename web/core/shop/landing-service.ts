import { Injectable, inject } from '@angular/core';
import { type PermissionKey } from '../../../domain/permissions.ts';
import { normalizeStoreType } from '../../../domain/storeTypes.ts';
import { ClientConfigService } from '../config/client-config-service.ts';
import { type FeatureKey } from '../config/features.ts';
import { PermissionsService } from '../session/permissions-service.ts';

const FALLBACK_PAGES: readonly (readonly [route: string, permission: PermissionKey])[] = [
  ['/transactions', 'PAGE_TRANSACTIONS'],
  ['/products', 'PAGE_PRODUCTS'],
  ['/clients', 'PAGE_CLIENTS'],
  ['/purchases', 'PAGE_PURCHASES'],
  ['/expenses', 'PAGE_EXPENSES'],
  ['/payments', 'PAGE_PAYMENTS'],
  ['/cash-book', 'PAGE_CASH_BOOK'],
  ['/shifts', 'PAGE_SHIFTS'],
  ['/categories', 'PAGE_CATEGORIES'],
  ['/suppliers', 'PAGE_SUPPLIERS'],
  ['/reports', 'PAGE_REPORTS'],
  ['/settings', 'PAGE_SETTINGS'],
];

/** Where a signed-in user lands. */
@Injectable({ providedIn: 'root' })
export class LandingService {
  private readonly config = inject(ClientConfigService);
  private readonly permissions = inject(PermissionsService);

  can(permission: PermissionKey): boolean {
    return this.permissions.hasPermission(permission);
  }

  canOpenTableOrders(): boolean {
    return this.can('PAGE_QUICK_SALE') || (this.has('tableOrders') && this.can('PAGE_TABLE_ORDERS'));
  }

  homeUrl(): string {
    if (this.config.isGym() && this.can('PAGE_SUBSCRIPTIONS')) return '/gym';
    const isSalon = normalizeStoreType(this.config.get().storeType) === 'barber';
    if (isSalon && this.has('appointments')) return '/appointments';
    const servesTables = this.config.isFoodShop() && (this.has('tableOrders') || this.has('quickPickCards'));
    return servesTables && this.canOpenTableOrders() ? '/table-orders' : this.fallbackUrl();
  }

  /** The first page that the user may open when it isn't the dashboard. */
  fallbackUrl(): string {
    if (this.can('PAGE_DASHBOARD')) return '/dashboard';
    if (this.canOpenTableOrders()) return '/table-orders';
    if (this.has('subscriptions') && this.can('PAGE_SUBSCRIPTIONS')) return '/gym';
    return FALLBACK_PAGES.find(([, permission]) => this.can(permission))?.[0] ?? '/dashboard';
  }

  private has(feature: FeatureKey): boolean {
    return this.config.isFeatureEnabled(feature);
  }
}
