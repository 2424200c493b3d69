import { Component, computed, inject, signal } from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { type MemberFilter } from '../../../../domain/records/subscription.ts';
import { SubscriptionService } from '../../../api/subscription-service.ts';
import { CurrencyService } from '../../../core/currency/currency-service.ts';
import { injectTexts } from '../../../core/i18n/translation-service.ts';
import { DayPipe } from '../../../core/ui/day.ts';
import { EmptyState } from '../../../core/ui/empty-state.ts';
import { Icon } from '../../../core/ui/icon.ts';
import { ListView } from '../../../core/ui/list-view.ts';
import { PageHead } from '../../../core/ui/page-head.ts';
import { RowBlock, inBlocks } from '../../../core/ui/row-block.ts';
import { SearchBox } from '../../../core/ui/search-box.ts';
import { ServerList } from '../../../core/ui/server-list.ts';
import { Avatar } from '../avatar.ts';
import { Meter } from '../meter.ts';
import { daysPercent, daysTone, isRunning, statusTone } from '../standing.ts';
import { NewMemberDialog } from './new-member-dialog.ts';
import { memberListTexts } from './texts.ts';

/** Everybody with a subscription, and how it stands. */
@Component({
  selector: 'app-gym-members',
  imports: [
    Avatar,
    DayPipe,
    EmptyState,
    Icon,
    ListView,
    Meter,
    NewMemberDialog,
    PageHead,
    RouterLink,
    RowBlock,
    SearchBox,
  ],
  templateUrl: './gym-members-screen.html',
  styles: `
    tbody tr {
      cursor: pointer;
    }
    .title .row {
      min-inline-size: 0;
    }
    .ends {
      inline-size: fit-content;
    }
    .amount .button {
      margin-inline-start: var(--space-2);
    }
  `,
})
export class GymMembersScreen {
  private readonly service = inject(SubscriptionService);
  private readonly router = inject(Router);

  protected readonly t = injectTexts(memberListTexts);
  protected readonly currencies = inject(CurrencyService);
  protected readonly show = { daysPercent, daysTone, isRunning, statusTone };
  protected readonly filters: readonly MemberFilter[] = [
    ...(['ALL', 'ACTIVE', 'EXPIRING', 'EXPIRED', 'FROZEN', 'DEBT'] as const),
  ];
  protected readonly list = new ServerList({
    query: { search: '', filter: 'ALL' as MemberFilter },
    load: ({ search, filter }) => this.service.members(search.trim(), filter),
    explain: () => this.t('gymLoadFailed'),
  });
  protected readonly blocks = computed(() => inBlocks(this.list.rows()));
  protected readonly isFiltered = computed(() => {
    const { search, filter } = this.list.query();
    return !!search.trim() || filter !== 'ALL';
  });
  protected readonly isAdding = signal(false);

  constructor() {
    this.list.load();
  }

  protected open(clientId: number, queryParams?: { pay?: 1; renew?: 1 }): void {
    void this.router.navigate(['/gym/members', clientId], { queryParams });
  }
}
