import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { type GymDashboardEntry } from '../../../../domain/records/subscription.ts';
import { CurrencyService } from '../../../core/currency/currency-service.ts';
import { injectTexts } from '../../../core/i18n/translation-service.ts';
import { DayPipe } from '../../../core/ui/day.ts';
import { whatsAppLink } from '../../shared/whatsapp.ts';
import { Avatar } from '../avatar.ts';
import { Meter } from '../meter.ts';
import { daysPercent, daysTone } from '../standing.ts';
import { gymHomeTexts } from './texts.ts';

const FIRST_SHOWN = 20;

const kinds = {
  expiring: { heading: 'gymExpiringSoon', message: 'gymWaExpiring' },
  expired: { heading: 'gymExpiredNotRenewed', message: 'gymWaExpired' },
  debt: { heading: 'gymWithDebt', message: 'gymWaDebt' },
  frozen: { heading: 'gymFrozenMembers', message: null },
} as const;

/** Members who need something, each with the one action that settles it. */
@Component({
  selector: 'app-attention-list',
  imports: [Avatar, DayPipe, Meter, RouterLink],
  templateUrl: './attention-list.html',
  styleUrl: '../visitor-list.css',
  host: { class: 'card stack' },
})
export class AttentionList {
  readonly kind = input.required<keyof typeof kinds>();
  readonly entries = input.required<readonly GymDashboardEntry[]>();
  readonly unfrozen = output<GymDashboardEntry>();

  protected readonly t = injectTexts(gymHomeTexts);
  protected readonly currencies = inject(CurrencyService);
  protected readonly show = { daysPercent, daysTone };
  protected readonly words = computed(() => kinds[this.kind()]);
  protected readonly showsAll = linkedSignal({ source: this.kind, computation: () => false });
  protected readonly shown = computed(() =>
    this.showsAll() ? this.entries() : this.entries().slice(0, FIRST_SHOWN),
  );

  protected chat({
    clientName: name,
    clientPhone,
    endDate: date,
    amountDue,
  }: GymDashboardEntry): string | null {
    const { message } = this.words();
    if (!message) return null;
    return whatsAppLink(
      clientPhone,
      this.t(message, { name, date, amount: this.currencies.format(amountDue) }),
    );
  }
}
