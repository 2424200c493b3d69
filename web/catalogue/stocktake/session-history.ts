import { Component, inject, signal } from '@angular/core';
import { type StocktakeSession } from '../../../domain/records/stocktake.ts';
import { StocktakeSessionService } from '../../api/stocktake-session-service.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { CostOnly } from '../../core/session/cost-only.ts';
import { DayPipe } from '../../core/ui/day.ts';
import { EmptyState } from '../../core/ui/empty-state.ts';
import { Icon } from '../../core/ui/icon.ts';
import { latest } from '../../core/ui/latest.ts';
import { ListView } from '../../core/ui/list-view.ts';
import { ServerList } from '../../core/ui/server-list.ts';
import { SessionDialog } from './session-dialog.ts';
import { statusLooks } from './status.ts';
import { stocktakeTexts } from './texts.ts';

const PAGE_SIZE = 15;

/** All stocktakes, the newest first. */
@Component({
  selector: 'app-session-history',
  imports: [CostOnly, DayPipe, EmptyState, Icon, ListView, SessionDialog],
  templateUrl: './session-history.html',
  styles: `
    .gain {
      color: var(--success);
    }
    .loss {
      color: var(--danger);
    }
    @media (43.75em < width <= 75em) {
      small {
        display: block;
      }
    }
  `,
})
export class SessionHistory {
  private readonly service = inject(StocktakeSessionService);
  private readonly newest = latest();

  protected readonly currency = inject(CurrencyService);
  protected readonly t = injectTexts(stocktakeTexts);
  protected readonly looks = statusLooks;
  protected readonly list = new ServerList({
    query: { page: 0 },
    load: ({ page }) => this.service.listSessions(page, PAGE_SIZE),
    explain: () => this.t('stocktakeHistoryFailed'),
  });
  protected readonly selected = signal<StocktakeSession | null>(null);
  protected readonly reading = signal<number | null>(null);
  protected readonly error = signal('');

  constructor() {
    this.list.load();
  }

  protected openDetail(id: number): void {
    this.reading.set(id);
    this.error.set('');
    this.newest(this.service.getSession(id)).subscribe({
      next: session => {
        this.reading.set(null);
        this.selected.set(session);
      },
      error: () => {
        this.reading.set(null);
        this.error.set(this.t('stocktakeHistoryFailed'));
      },
    });
  }
}
