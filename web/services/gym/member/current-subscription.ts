import { Component, input, output } from '@angular/core';
import { type Subscription } from '../../../../domain/records/subscription.ts';
import { isWithdrawn } from '../../../../domain/subscriptions.ts';
import { injectTexts } from '../../../core/i18n/translation-service.ts';
import { DayPipe } from '../../../core/ui/day.ts';
import { Meter } from '../meter.ts';
import { daysPercent, daysTone, statusTone } from '../standing.ts';
import { memberTexts } from './texts.ts';

export type SubscriptionAction = 'freeze' | 'unfreeze' | 'cancel';

/** The subscription that counts now, and what can be done with it. */
@Component({
  selector: 'app-current-subscription',
  imports: [DayPipe, Meter],
  templateUrl: './current-subscription.html',
  host: { class: 'card stack' },
})
export class CurrentSubscription {
  readonly subscription = input.required<Subscription>();
  readonly visitsThisMonth = input.required<number>();
  readonly isBusy = input(false);
  readonly chosen = output<SubscriptionAction>();

  protected readonly t = injectTexts(memberTexts);
  protected readonly show = { daysPercent, daysTone, statusTone };

  protected readonly isWithdrawn = isWithdrawn;
  protected readonly hasEnded = (own: Subscription) => own.status === 'EXPIRED' || isWithdrawn(own);
  protected readonly canFreeze = ({ status }: Subscription) =>
    status === 'ACTIVE' || status === 'UPCOMING' || status === 'GRACE';
}
