import { Component, inject, signal } from '@angular/core';
import { type SubscriptionPlan } from '../../../../domain/records/subscription.ts';
import { SubscriptionService } from '../../../api/subscription-service.ts';
import { CurrencyService } from '../../../core/currency/currency-service.ts';
import { injectTexts } from '../../../core/i18n/translation-service.ts';
import { NotificationService } from '../../../core/notifications/notification-service.ts';
import { EmptyState } from '../../../core/ui/empty-state.ts';
import { Icon } from '../../../core/ui/icon.ts';
import { ListView } from '../../../core/ui/list-view.ts';
import { PageHead } from '../../../core/ui/page-head.ts';
import { ServerList } from '../../../core/ui/server-list.ts';
import { unitKey } from '../standing.ts';
import { PlanDialog } from './plan-dialog.ts';
import { planTexts } from './texts.ts';

/** What the gym sells. */
@Component({
  selector: 'app-gym-plans',
  imports: [EmptyState, Icon, ListView, PageHead, PlanDialog],
  templateUrl: './gym-plans-screen.html',
  styles: `
    tbody tr {
      cursor: pointer;
    }
    @media (width > 75em) {
      .short {
        white-space: nowrap;
      }
    }
  `,
})
export class GymPlansScreen {
  private readonly service = inject(SubscriptionService);
  private readonly notifications = inject(NotificationService);

  protected readonly t = injectTexts(planTexts);
  protected readonly currencies = inject(CurrencyService);
  protected readonly unitKey = unitKey;
  protected readonly list = new ServerList({
    query: {},
    load: () => this.service.plans(),
    explain: () => this.t('gymLoadFailed'),
  });
  /** `plan` is null for a new one. */
  protected readonly editing = signal<{ plan: SubscriptionPlan | null } | null>(null);

  constructor() {
    this.list.load();
  }

  protected saved(): void {
    this.editing.set(null);
    this.notifications.showToast(this.t('gymPlanSaved'), 'info');
    this.list.load();
  }
}
