import { Injectable, computed, inject } from '@angular/core';
import { normalizeStoreType } from '../../../domain/store-types.ts';
import { ClientConfigService } from '../config/client-config-service.ts';
import { TranslationService } from '../i18n/translation-service.ts';
import { NAV_ITEMS, type NavContext, type NavItem } from './nav-items.ts';
import { type ProfileGroup, type ShopProfile, profileOf } from './shop-profiles.ts';
import { shopTexts } from './texts.ts';

export interface NavGroup extends Pick<ProfileGroup, 'labelKey'> {
  collapsible: boolean;
  items: NavItem[];
}

const itemsById = new Map(NAV_ITEMS.map(item => [item.id, item]));
const itemsByPath = new Map(NAV_ITEMS.map(item => [item.route.slice(1), item]));

/** What this kind of shop has, by the configured store type. */
@Injectable({ providedIn: 'root' })
export class ShopProfileService {
  private readonly config = inject(ClientConfigService);
  private readonly current = computed(() => profileOf(normalizeStoreType(this.config.get().storeType)));

  constructor() {
    inject(TranslationService).register(shopTexts);
  }

  get profile(): ShopProfile {
    return this.current();
  }

  get splitServicesAndGoods(): boolean {
    return !!this.profile.splitServicesAndGoods;
  }

  get hidePriceLists(): boolean {
    return !!this.profile.hidePriceLists;
  }

  get suggestedServices(): ShopProfile['suggestedServices'] {
    return this.profile.suggestedServices;
  }

  /** The groups of the sidebar with what the user may open; a group without any is left out. */
  navGroups(context: NavContext): NavGroup[] {
    return this.profile.groups
      .map(({ labelKey, collapsible = false, items }) => ({
        labelKey,
        collapsible,
        items: items.map(id => itemsById.get(id)!).filter(item => item.visible(context)),
      }))
      .filter(group => group.items.length);
  }

  /** Whether this kind of shop has a navigation entry at all. */
  shows(itemId: string): boolean {
    return this.profile.groups.some(group => group.items.includes(itemId));
  }

  /** Whether this kind of shop has no use for the screen at a route's path, such as "price-lists". */
  hidesRoute(path: string): boolean {
    const item = itemsByPath.get(path);
    return !!item && !this.shows(item.id);
  }
}
