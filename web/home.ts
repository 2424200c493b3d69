import { Component, computed, inject } from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { LucideDynamicIcon } from '@lucide/angular';
import { ClientConfigService } from './core/config/client-config-service.ts';
import { injectTexts } from './core/i18n/translation-service.ts';
import { AuthService } from './core/session/auth-service.ts';
import { PermissionsService } from './core/session/permissions-service.ts';
import { ShopProfileService } from './core/shop/shop-profile-service.ts';
import { shopTexts } from './core/shop/texts.ts';
import { LanguageSwitch } from './core/ui/language-switch.ts';

/** The way to the screens that exist, until the frame and the dashboard take its place. */
@Component({
  selector: 'app-home',
  imports: [LanguageSwitch, LucideDynamicIcon, RouterLink],
  template: `
    <main class="page">
      <header class="page-head">
        <h1>{{ config.get().appName }}</h1>
        <div class="buttons">
          <span class="muted">{{ auth.currentUserValue?.username }}</span>
          <app-language-switch />
          <button class="button" (click)="auth.logout()">{{ t('logout') }}</button>
        </div>
      </header>
      <nav class="buttons">
        @for (item of items(); track item.id) {
          <a class="button large" [routerLink]="item.route">
            <svg [lucideIcon]="item.icon"></svg>{{ t(item.labelKey ?? 'tableOrders') }}
          </a>
        }
      </nav>
    </main>
  `,
})
export class Home {
  private readonly permissions = inject(PermissionsService);
  private readonly shop = inject(ShopProfileService);
  private readonly built = new Set(inject(Router).config.map(route => `/${route.path}`));

  protected readonly auth = inject(AuthService);
  protected readonly config = inject(ClientConfigService);
  protected readonly t = injectTexts(shopTexts);
  protected readonly items = computed(() =>
    this.shop
      .navGroups({
        can: key => this.permissions.hasPermission(key),
        feature: key => this.config.isFeatureEnabled(key),
        isAdmin: this.permissions.isAdmin(),
        shiftsEnabled: this.config.isFeatureEnabled('shifts'),
        showTableOrders: true,
      })
      .flatMap(group => group.items)
      .filter(item => item.id !== 'dashboard' && this.built.has(item.route)),
  );
}
