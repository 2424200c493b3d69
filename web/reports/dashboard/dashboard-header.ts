import { Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { clientMode } from '../../core/environment/environment.ts';
import { TranslationService, injectTexts } from '../../core/i18n/translation-service.ts';
import { PermissionsService } from '../../core/session/permissions-service.ts';
import { Pages } from '../../core/shop/pages.ts';
import { clock } from '../../core/ui/clock.ts';
import { Icon } from '../../core/ui/icon.ts';
import { longDate } from './dates.ts';
import { dashboardTexts } from './texts.ts';

@Component({
  selector: 'app-dashboard-header',
  imports: [Icon, RouterLink],
  template: `
    <div class="title grow">
      <h1>{{ t('dashboardTitle') }}</h1>
      <p class="small">{{ greeting() }} · {{ t('dashboardSubtitle') }}</p>
    </div>
    <span class="date small"
      ><svg icon="calendar"></svg><span>{{ date() }}</span></span
    >
    <time [attr.aria-label]="t('today')" [title]="t('today')"
      ><span class="num">{{ time() }}</span></time
    >
    @if (canOpenProducts()) {
      <a class="button quiet small" routerLink="/products"><svg icon="package"></svg>{{ t('products') }}</a>
    }
  `,
  styleUrl: './dashboard-header.css',
  host: { '[class.pictured]': '!!picture', '[style.--picture]': 'picture' },
})
export class DashboardHeader {
  private readonly now = clock();
  private readonly language = inject(TranslationService).language;
  private readonly permissions = inject(PermissionsService);
  private readonly hasProducts = inject(Pages).has('/products') && clientMode() !== 'pos';
  protected readonly t = injectTexts(dashboardTexts);
  protected readonly canOpenProducts = computed(
    () => this.hasProducts && this.permissions.hasPermission('PAGE_PRODUCTS'),
  );
  protected readonly picture = pictureOf(inject(ClientConfigService).get().dashboard.headerImage);

  protected readonly date = computed(() => longDate(this.now(), this.language()));
  protected readonly time = computed(() =>
    this.now().toLocaleTimeString([], { hour: '2-digit', minute: '2-digit', second: '2-digit' }),
  );
  protected readonly greeting = computed(() => {
    const hour = this.now().getHours();
    return this.t(hour < 12 ? 'goodMorning' : hour < 18 ? 'goodAfternoon' : 'goodEvening');
  });
}

const pictureOf = (address: string | undefined): string | null =>
  address ? `url(${JSON.stringify(new URL(address, document.baseURI).href)})` : null;
